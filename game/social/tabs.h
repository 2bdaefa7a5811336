// What the friends' window and the mailbox share.
#pragma once

#include "engine/ui/button.h"
#include "game/social/fb_model.h"

namespace Vantrel {

void ShowTab(const Ref<Node>& tab, bool isSelected);  // one of the kit's, with the labels "Text1" and "Text2"
FBModel::Done RestUntilDone(const Ref<Button>& button);  // grey while the server is asked

}  // namespace Vantrel
