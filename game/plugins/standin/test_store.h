// The app store where there is none: on desktops and in tests. It sells what content/live/products.json says, for no money, and remembers
// what it has sold, as others do: a purchase comes again at each start until the game confirms it.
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

struct TestStoreState {  // DataFolder()/test_store.json, if there is one
  DESCRIBED(TestStoreState);
  // How the next purchases go.
  FIELD(bool, declines);  // takes no money
  FIELD(bool, pends);  // delivers at the next start, as when parents have to agree
  FIELD(double, late);  // seconds until each answer
  FIELD(std::vector<TestSale>, sales);

  std::function<void()> between;  // called between any two steps, so that tests can end the game there
};
inline TestStoreState testStore;

}  // namespace Vantrel
