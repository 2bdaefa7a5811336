// Notices and other windows of the system.
#include "engine/scene/template.h"
#include "game/framework/neighbours.h"
#include "game/ui/windows/cut_scene.h"
#include "game/ui/windows/message_box.h"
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
static const Sample kPicture("Home/UIMsgBoxWithTexture", [] { UIInterface::ShowLackResMsgBox(); });

// A picture is taken after 1.5 seconds.
static void Ride(float before, float stay) {
  Delay(&UIRoot::Instance(), before, [stay] { CutSceneCtrl::Instance()->Play(CutSceneType::Normal, nullptr, stay); });
}
static const Sample kLiftCloses("HotelUI/Loading closes", [] { Ride(1.25f, 9); });
static const Sample kLiftIsClosed("HotelUI/Loading closed", [] { Ride(0.4f, 9); });
static const Sample kLiftOpens("HotelUI/Loading opens", [] { Ride(0.12f, 1); });
static const Sample kTransition("Home/UITransition", [] { TheNeighbours().showTransition(); });
