// The app store where there is none: on desktops and in tests. It sells what content/live/products.json says, for no money, and remembers
// what it has sold, as others do: a purchase comes again at each start until the game confirms it.
//
//   testStore.declines = true;  // how the next purchases go
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/base/describe.h"

namespace Vantrel {
using namespace engine;

struct TestSale {
  DESCRIBED(TestSale);
  FIELD(std::string, Product);
  FIELD(std::string, Transaction);
  FIELD(bool, Confirmed);
};

struct TestStoreState {
  DESCRIBED(TestStoreState);
  FIELD(std::vector<TestSale>, sales);  // kept in DataFolder()/test_store.json, if there is one

  bool declines = false;        // takes no money
  bool pends = false;           // delivers at the next start, as when parents have to agree
  double late = 0;              // seconds until each answer
  std::function<void()> between;  // called between any two steps, so that tests can end the game there
};
inline TestStoreState testStore;

}  // namespace Vantrel
