// Players who know each other, by taps: each on a device of his own, all with one server.
#include <gmock/gmock.h>

#include "engine/base/date.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/scroll_view.h"
#include "game/account/account_manager.h"
#include "game/app/test_online_game.h"
#include "game/config/hotel_config_manager.h"
#include "game/level/session/hotel_visit.h"
#include "game/lobby/main_ui.h"
#include "game/player/hotel_diamond_model.h"
#include "game/player/hotel_energy_model.h"
#include "game/session/client_mgr.h"
#include "game/social/fb_model.h"
#include "game/social/mail_model.h"

namespace Vantrel {
namespace {

constexpr char kMain[] = "HotelUI/HotelMainUI", kMailbox[] = "HotelUI/FBMailBox", kLogin[] = "HotelUI/FBLoginFirst",
               kFriends[] = "HotelUI/InviteBackground", kSettings[] = "HotelUI/Setting", kSheet[] = "HotelUI/SignInSheet";

class SocialTest : public OnlineTest {
 protected:
  SocialTest() {
    playersPhone.clear();
    Features::only = {"Lobby", "Social", "FBModel", "MailModel"};
  }

  // ---- what the player sees
  static Ref<Node> In(const char* window, std::string_view path) {
    Ref<UIWindow> opened = UIManager::Instance().GetUIWindow<UIWindow>(window);
    Ref<Node> node = opened ? opened->node->Find(path) : nullptr;
    return node && node->ActiveInScene() ? node : nullptr;
  }
  struct Row {
    std::string name, action;
    Ref<Node> button;
  };
  static std::vector<Row> Rows(const char* window) {  // of the list that is open, as far as it is in view
    const bool isMail = std::string_view(window) == kMailbox;
    std::vector<Row> rows;
    if (Ref<Node> list = In(window, isMail ? "FBMailBox/Scroll View/Viewport/Content" : "Store/Image/Scroll View/Viewport/Content"))
      for (const Ref<Node>& row : list->Children())
        if (Ref<Node> button = row->Active() ? row->Find("Button") : nullptr)
          rows.push_back({row->Find<Label>(isMail ? "Name" : "Desc")->Shown(), button->GetBelow<Label>()->Shown(), button});
    return rows;
  }
  static std::vector<std::string> Names(const char* window) {
    std::vector<std::string> names;
    for (const Row& row : Rows(window)) names.push_back(row.name);
    return names;
  }
  // True: it was there.
  static bool PressRow(const char* window, const std::string& name, const std::string& action) {
    const char* list = std::string_view(window) == kMailbox ? "FBMailBox/Scroll View" : "Store/Image/Scroll View";
    for (float place : {1.0f, 0.5f, 0.0f}) {
      const Ref<ScrollView> view = In(window, list)->Get<ScrollView>();
      view->SetPlace({0, place});
      Wait(0.1);
      for (const Row& row : Rows(window))
        if (row.name == name && row.action == action &&
            view->node->Rectangle().Contains(Vec2(view->node->FromWorld(row.button->WorldPosition())))) {
          Tap(row.button);
          Wait(0.5);
          return true;
        }
    }
    return false;
  }
  static int Energy() { return HotelEnergyModel::Instance().EnergyNumber(); }

  // ---- what he does
  static void OpenHotel(bool isNew) {
    if (isNew) Agree();
    UntilHotel();
    UntilOpen(kMain);
    Wait(3);
    for (int chests = 0; chests < 20 && !UIManager::Instance().OnlyThisUIOpen({kMain}); ++chests) PressBack(), Wait(2);
  }
  static void SignIn(const char* account) {
    Press(kLogin, "FBLoginFirst/FirstButton");
    Press(kSheet, account);
    Until("the account", [] { return AccountManager::Instance().HasBindFacebook(); });
    Wait(3);
    UntilHotel();
  }
  void Arrive(const std::string& phone, const char* account) {  // a new device, from the settings
    PlayOn(phone, [&] {
      OpenHotel(true);
      Press(kMain, "RightUpGroup/Setting");
      Press(kSettings, "Set/FBButton");
      SignIn(account);
      Wait(31);
    });
  }
  static void OpenGifts() {
    Press(kMain, "RightUpGroup/Mail");
    Press(kMailbox, "FBMailBox/FriendButton");
    Wait(1);
  }
};

TEST_F(SocialTest, TwoWhoKnowEachOtherSendAskAcceptAndHelp) {
  PlayOn("juna", [&] {
    OpenHotel(true);
    EXPECT_FALSE(In(kMain, "Friends/FBLoginFirstButton")) << "not yet";
    Reach(11010);
    Wait(31);
  });
  PlayOn("juna", [&] {
    OpenHotel(false);
    Press(kMain, "Friends/FBLoginFirstButton");
    TakePicture("connect", "social");
    {
      LogCapture log;
      Press(kLogin, "FBLoginFirst/FirstButton");
      UntilOpen(kSheet);
      PressBack();
      Answer("Root/ButtonGroup/YesButton");
      EXPECT_TRUE(log.Has("BindFacebookFail user canceled False")) << "the reports say why";
    }
    SignIn("Sheet/Account1");
    EXPECT_FALSE(IsOpen(kLogin));
    Press(kMain, "Friends/InviteButton");
    Press(kFriends, "Store/Image/StorButton");
    Wait(1);
    EXPECT_THAT(Names(kFriends), testing::ElementsAre("Mr Tamsin", "Rosalind"));
    TakePicture("send", "social");
    EXPECT_TRUE(PressRow(kFriends, "Rosalind", "Send"));
    EXPECT_THAT(Names(kFriends), testing::ElementsAre("Mr Tamsin"));
    const auto sent = server.Heard().size();
    for (int tap = 0; tap < 2; ++tap) Tap(In(kFriends, "Store/Image/LayoutButton/SendallButton"));
    Wait(1);
    EXPECT_EQ(server.Heard().size(), sent + 1) << "the second tap is none";
    EXPECT_TRUE(Names(kFriends).empty());
    Press(kFriends, "Store/Image/DiamondButton");
    EXPECT_TRUE(PressRow(kFriends, "Rosalind", "Ask"));
    PressBack();
    EXPECT_FALSE(IsOpen(kFriends));
  });
  Arrive("rosalind", "Sheet/Account3");
  PlayOn("rosalind", [&] {
    OpenHotel(false);
    Wait(2);
    EXPECT_TRUE(In(kMain, "Friends/InviteButton")) << "a newcomer who is connected has a way to his friends";
    OpenGifts();
    TakePicture("gifts", "social");
    const int before = Energy();
    EXPECT_TRUE(PressRow(kMailbox, "Juna", "Accept"));
    EXPECT_EQ(Energy(), before + 1);
    EXPECT_TRUE(PressRow(kMailbox, "Juna", "Help"));
    EXPECT_EQ(Energy(), before + 1);
    EXPECT_THAT(Names(kMailbox), testing::Not(testing::Contains("Juna")));
    // Those whom nobody plays write every day: four more, and then it is enough for today.
    const int most = Config::HotelConfigManager::Instance().HotelGlobalConfig->FBFriendEnergyDailyClaimLimitation;
    while (Energy() < before + most && !testing::Test::HasFailure()) {
      const int had = Energy();
      EXPECT_TRUE(PressRow(kMailbox, Names(kMailbox).front(), "Accept"));
      ASSERT_EQ(Energy(), had + 1);
    }
    const auto left = Names(kMailbox);
    ASSERT_FALSE(left.empty());
    EXPECT_TRUE(PressRow(kMailbox, left.front(), "Accept"));
    EXPECT_TRUE(IsOpen("HotelUI/Notice"));
    Answer("Root/ButtonGroup/YesButton");
    EXPECT_EQ(Energy(), before + most);
    EXPECT_EQ(Names(kMailbox), left);
  });
  PlayOn("juna", [&] {
    OpenHotel(false);
    Wait(2);
    OpenGifts();
    EXPECT_THAT(Names(kMailbox), testing::ElementsAre("Rosalind"));
    const int before = Energy();
    EXPECT_TRUE(PressRow(kMailbox, "Rosalind", "Accept"));
    EXPECT_EQ(Energy(), before + 1);
    TakePicture("none", "social");
  });
}

TEST_F(SocialTest, GiftsAndLettersOfTheNextDayComeToAGameThatStaysOpen) {
  Arrive("rosalind", "Sheet/Account3");
  PlayOn("rosalind", [&] {
    OpenHotel(false);
    const auto gifts = FBModel::Instance().FBGifts();
    EXPECT_FALSE(MailModel::Instance().Find("welcome"));
    Time().SetUtc(Time().UtcMillis() + kDay);
    Wait(60);
    EXPECT_GT(FBModel::Instance().FBGifts().size(), gifts.size());
    EXPECT_TRUE(MailModel::Instance().Find("welcome"));
    const auto asked = server.Heard().size();
    Wait(300);
    EXPECT_LE(server.Heard().size(), asked + 20) << "heartbeats, and little else";
  });
}

TEST_F(SocialTest, EachWindowIsLeftByEachOfItsButtonsAndTheBackKey) {
  struct Way {
    const char *open, *window;
    std::vector<const char*> buttons;
  };
  const std::vector<Way> stranger = {
      {"Friends/FBLoginFirstButton", kLogin, {"FBLoginFirst/LaterButton", "FBLoginFirst/BGGroup/CloseButton"}}};
  const std::vector<Way> known = {{"Friends/InviteButton", kFriends, {"Store/Image/close"}},
                                  {"RightUpGroup/Mail", kMailbox, {"FBMailBox/Button"}}};
  auto leave = [](const std::vector<Way>& ways) {
    for (const Way& way : ways) {
      for (const char* button : way.buttons) {
        Press(kMain, way.open);
        Press(way.window, button);
        Wait(1);
        EXPECT_FALSE(IsOpen(way.window)) << button;
      }
      Press(kMain, way.open);
      UntilOpen(way.window);
      PressBack();
      EXPECT_FALSE(IsOpen(way.window)) << way.window;
    }
  };
  for (auto [width, height] : {std::pair{1280, 720}, {2400, 1080}, {1024, 768}}) {
    SCOPED_TRACE(width);
    const std::string phone = Cat("phone", width);
    PlayOn(phone, [&] {
      OpenHotel(true);
      Reach(11010);
      Wait(31);
    });
    PlayOn(phone,
           [&] {
             OpenHotel(false);
             TakePicture("stranger", "social");
             leave(stranger);
             Press(kMain, "Friends/FBLoginFirstButton");
             SignIn("Sheet/Account2");
             Press(kChoice, kKeepLocal);
             Wait(61);
           },
           {.width = width, .height = height});
    PlayOn(phone,
           [&] {
             OpenHotel(false);
             TakePicture("known", "social");
             leave(known);
           },
           {.width = width, .height = height});
  }
}

// The answer to a claim takes six frames. Whenever the game ends, the server may have heard of it or not.
TEST_F(SocialTest, WhoeverIsKilledWhileAcceptingHasTheEnergyOnce) {
  Arrive("juna", "Sheet/Account1");
  server.Fail("CClaimGifts", {.late = 0.1});
  int paidLater = 0, stillThere = 0;
  for (int frames = 0; frames < 16; ++frames) {
    SCOPED_TRACE(frames);
    server.Do([](ServerSide::Database& db) {
      db.Do("INSERT INTO gifts (sender, receiver, status, created) SELECT '1003', '1001', 0, max(created) FROM players");
    });
    int before = 0;
    PlayOn("juna", [&] {
      OpenHotel(false);
      StorageManager::Instance().GetStorage<StorageHotel>().SetLastAcceptEnergyCount(0);  // as on another day
      Wait(2);
      OpenGifts();
      before = Energy();
      ASSERT_EQ(Rows(kMailbox).size(), 1u);
      Tap(Rows(kMailbox)[0].button);
      for (int i = 0; i < frames; ++i) HeadlessFrame(World::Get());
      Kill();
    });
    PlayOn("juna", [&] {
      OpenHotel(false);
      Wait(2);
      if (!FBModel::Instance().FBGifts().empty()) {
        ++stillThere;
        EXPECT_EQ(Energy(), before);
        OpenGifts();
        EXPECT_TRUE(PressRow(kMailbox, "Rosalind", "Accept"));
      } else {
        ++paidLater;
      }
      EXPECT_EQ(Energy(), before + 1);
      EXPECT_TRUE(FBModel::Instance().FBGifts().empty());
      Wait(2);
    });
  }
  EXPECT_GT(paidLater, 0);
  RecordProperty("not heard of by the server", stillThere);
}

TEST_F(SocialTest, WhoComesByALinkBringsTheReward) {
  std::string link;
  int diamonds = 0;
  Arrive("juna", "Sheet/Account1");
  PlayOn("juna", [&] {
    Reach(11010);
    OpenHotel(false);
    Press(kMain, "Friends/InviteButton");
    TakePicture("invite", "social");
    Press(kFriends, "Store/Image/LayoutButton/InviteButton3");
    Wait(1);
    link = Clipboard().substr(Clipboard().rfind('\n') + 1);
    World::Get().Pause(true);  // as phones do for it
    World::Get().Pause(false);
    Answer("Root/ButtonGroup/YesButton");
    Wait(0.5);
    EXPECT_FALSE(IsOpen("HotelUI/Notice"));
    diamonds = HotelDiamondModel::Instance().DiamondNumber();
  });
  EXPECT_THAT(link, testing::HasSubstr("/landing_page/invite?"));
  expectedError_ = "pays nothing";  // nobody has really played
  PlayOn("pia",
         [&] {
           OpenHotel(true);
           Reach(11011);
           ClientMgr::Instance().CurLevelId = 11011;
           Wait(31);
           HotelVisit::PassLevel();
           Wait(2);
         },
         {.link = link});
  PlayOn("juna", [&] {
    UntilHotel();
    UntilOpen("HotelUI/Mail");  // it opens by itself
    PressBack();
    Wait(2);
    EXPECT_EQ(HotelDiamondModel::Instance().DiamondNumber(),
              diamonds + Config::HotelConfigManager::Instance().HotelGlobalConfig->InviteRewardDiamond);
  });
}

}  // namespace
}  // namespace Vantrel
