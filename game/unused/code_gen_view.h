// The base of classes that look up the named children of a layout once and keep them in fields.
//
//   struct AppleLoginView : CodeGenView {
//     Ref<Node> closeButton;
//     void FindChildren(const Ref<Node>& root, bool resetPosition = true) override {
//       CodeGenView::FindChildren(root, resetPosition);
//       closeButton = root->Find("Root/TitleGroup/close");
//     }
//   };
#pragma once

#include "engine/scene/node.h"

namespace Vantrel {
using namespace engine;

class CodeGenView {
 public:
  virtual ~CodeGenView() = default;
  virtual void FindChildren(const Ref<Node>& root, bool resetPosition = true) {
    node = root;
    if (resetPosition) node->SetLocalPosition({});
  }
  Ref<Node> node;  // the layout's root
};

}  // namespace Vantrel
