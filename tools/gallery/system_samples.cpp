// Notices and other windows of the system.
#include "engine/scene/template.h"
#include "game/framework/neighbours.h"
#include "game/ui/windows/ui_root.h"
#include "tools/gallery/sample.h"

using namespace Vantrel;

static const Sample kNotice("HotelUI/Notice", [] { TheNeighbours().openNotice({.DescString = "All rooms are taken. Come back a little later!", .HasCloseButton = false}); });
static const Sample kQuestion("HotelUI/Notice question", [] {
  TheNeighbours().openNotice({.DescString = "There is no connection. The guests wait at the door until it is back.",
                              .OKButtonText = "Try again",
                              .HasCancelButton = true,
                              .CancelButtonText = "Later",
                              .Icon = "icon_network",
                              .IsBadNews = true});
});
static const Sample kLogin("HotelUI/Login", [] { MakeFromTemplate("UI/HotelUI/Login", UIRoot::Instance().mRoot); });  // without logging in
