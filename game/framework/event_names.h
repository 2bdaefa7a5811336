// The names of all events with what they carry: EVENT(name, types ...). The texts are what logs and data know them by; several
// end in a blank or are misspelt, and stay so.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/framework/events.h"

namespace engine {
struct PointerEvent;
struct Vec3;
}  // namespace engine

namespace Vantrel {

class Guest;
class HotelBaseComponent;
class HotelLevelCollection;
class RoomComponent;
struct BundleRecall;
struct ClaimedPassRewards;
struct GeneratorRoomServiceInfo;
struct HotelItemData;
struct PrivilegeCardBase;
struct ResBundleInfo;
struct RoomServiceGeneratorItem;
enum class EmployeeType : int;
enum class HandType : int;
enum class HotelGGEventTypeEnum : int;  // of the in-level guide

struct DecoItemChange {  // the player has bought or changed a piece of furniture
  int roomId = 0;
  unsigned timesEntered = 0;  // how often the room was
  int nodeId = 0, itemId = 0;
  int reason = 0;
};

// clang-format off: one event a line
#define EVENT(name, ...) inline constexpr EventName<__VA_ARGS__> name{#name}
#define EVENT_AS(name, text, ...) inline constexpr EventName<__VA_ARGS__> name{text}

namespace EventEnum {

// Start-up, account, downloads and main screen
EVENT_AS(GDPR_ACCEPTED, "PRIVACY_ACCEPTED");
EVENT_AS(GDPR_REFUSED, "PRIVACY_REFUSED");
EVENT(SCREEN_ORIENTATION_CHANGED);
EVENT(SPEED_UP_LOADING_ANIMATION, float);  // time scale of its skeletons
EVENT(DOWNLOAD_FINISH);  // a second after the last of a burst of files
EVENT(DOWNLOAD_ERROR);
EVENT(DYNAMIC_DOWNLOAD_REFRESH_EVENT, std::shared_ptr<ResBundleInfo>);  // how a hotel's download goes, each frame
EVENT(ServerTimeInitialised);
EVENT(LOGIN_STATE_CHANGED);
EVENT(USER_GROUP_INIT_FINISHED);
EVENT(ACTIVITY_UPDATE);
EVENT(MAIN_UI_ACTIVITY_BUTTON_LIST_UPDATE);
EVENT(REMOVE_BUTTON_FROM_ACTIVITY_LIST, int);  // button type
EVENT(STORE_SALE_UPDATE);
EVENT(REDPOINT, int, int);  // badge, number

// Currencies and items
EVENT(CHANGE_GOLD, int, int, int);  // world, coins now, change; 0: they have changed before, and are to be shown now
EVENT(CHANGE_DIAMOND, int, int);  // diamonds now, change or 0
EVENT(CHANGE_ENERGY, bool, int, int);  // unlimited, energy to be shown, change or 0
EVENT(CHANGE_ITEM, int, int, int);  // item id, new count, change or 0
EVENT(CHANGE_ITEM_USE, int);  // item id
EVENT(ENERGY_CHANGED, bool, int, int);  // unlimited, energy, change: the bar shows it
EVENT(STAR_CHANGED);
EVENT(HOTEL_SHOW_TIP, engine::Vec3, std::string);  // where, text
EVENT(HOTEL_CLAIM_REWARD);
EVENT_AS(OnUpdateCurrency, "HOME_OnUpdateCurrency");
EVENT_AS(OnFlyStarAudio, "UI_OnFlyStar ");
EVENT_AS(OnFlyStarOverAudio, "UI_OnFlyStarOver ");

// Level, guests, staff and facilities
EVENT(GAME_START);
EVENT(GAME_END, bool);  // false when the player leaves a lost level for the upgrades
EVENT(GAMEDATA_CHANGE);
EVENT(CLEAN_LEVEL);
EVENT(HotelLevelStart, int);  // level id
EVENT(HotelLevelSuccess, std::shared_ptr<HotelLevelCollection>);
EVENT(HotelLevelFail, std::shared_ptr<HotelLevelCollection>);
EVENT(HotelLevelEnd);
EVENT(HOTEL_LEFT);  // for the loading screen or the login
EVENT(HOTEL_LEVEL_PASS, int);  // level id
EVENT(HOTEL_LEVEL_FAILD);
EVENT(HOTEL_LEVEL_PASS_CONTINUE);
EVENT(HOTEL_KEEP_WIN_END);
EVENT(GUEST_ENTER, Ref<Guest>);
EVENT(GUEST_EXIT, Ref<Guest>);
EVENT(GUEST_ARRIVED_REST_ZONE, Ref<Guest>);
EVENT(HOTEL_LOVER_CALL_ORDER, Ref<Guest>);
EVENT_AS(HOTEL_CALL_GOLD_ORDER, "HOTEL_GUEST_GOLD_ORDER", Ref<Guest>);
EVENT(HOTEL_CALL_LEVEL_RUSH_ORDER, Ref<Guest>);
EVENT(MISS_ORDER, Ref<Guest>);
EVENT(MISS_GUEST, Ref<Guest>);
EVENT(ON_UNMATHCH_ROOM, Ref<Guest>);
EVENT(GUEST_CALL_SPECIAL_SERVICE, int, Ref<Guest>);  // tool id
EVENT(GUEST_CALL_VENDING_SERVICE, int, Ref<Guest>);  // tool id
EVENT(GUEST_ENTER_ROOM, Ref<Guest>, Ref<RoomComponent>);
EVENT(GUEST_FROM_ROOM_INTO_HOTSPRING, Ref<Guest>, Ref<RoomComponent>);
EVENT(GUEST_FROM_HOTSPRING_BACK_ROOM, Ref<Guest>, Ref<RoomComponent>);
EVENT(GUEST_FINISH, Ref<Guest>);
EVENT(GUEST_LIKE, Ref<Guest>);
EVENT(GUEST_SMILE, Ref<Guest>);
EVENT(ADD_LOVE_VALUE, int);
EVENT(FINISH_ROOM_SERVICE, GeneratorRoomServiceInfo);  // the order
EVENT(GENERTE_ROOM_SERVICE, std::shared_ptr<RoomServiceGeneratorItem>);
EVENT(ROOM_SERVICE_GENERATOR_START);
EVENT(ROOM_SERVICE_GENERATOR_STOP);
EVENT(CLICK_HOTEL_COMPONENT, Ref<HotelBaseComponent>);
EVENT(DO_WORK_START, Ref<HotelBaseComponent>);
EVENT(DO_WORK_DONE, Ref<HotelBaseComponent>);
EVENT_AS(ROOM_USE, "ROOM_BOOK", Ref<RoomComponent>);
EVENT(HOTEL_NEEDITEM, int);  // item id
EVENT(HOTEL_NEEDAREA, int);  // related area id
EVENT(TAKE_GOODS, EmployeeType, HandType, std::shared_ptr<HotelItemData>);
EVENT(USE_GOODS, EmployeeType, HandType, std::shared_ptr<HotelItemData>);
EVENT(THROW_GOODS, EmployeeType, HandType, std::shared_ptr<HotelItemData>);
EVENT(ON_CANCEL_MOVE_STEP);
EVENT(HOTEL_GAMEGUIDE_START, int);  // guide id
EVENT(HOTEL_GAMEGUIDE_END, int);  // guide id
EVENT(GUIDE_GAME_EVENT, HotelGGEventTypeEnum, int, std::function<void()>);  // what, its parameter, what follows
EVENT(OnStartLevelBeforeTransScene);
EVENT(OnCloseLevelObjInRoom);
EVENT(HOTEL_COMPONENT_UNLOCK, int);  // facility item id
EVENT(HOTEL_UPGRADE_START, int);  // facility item id
EVENT(HOTELCOMPONENT_UPGRADE, int);  // facility item id
EVENT(HOTEL_LEVELREWARD_REFRESH);
EVENT(HOTEL_MAPTIMEREWARD_UNLOCK, int);  // map id

// Store, ads and live operations
EVENT(HOTEL_PURCHASE_SUCCESS, int);  // shop item id
EVENT(HOTEL_CLAIM_FREE_SUCCESS, int);  // shop item id
EVENT(HOTEL_ADSTASK_INIT_DONE);
EVENT(HOTEL_ADSTASK_NEW);
EVENT(HOTEL_ADSTASK_FINISH_ONE, bool, int, int);  // success, reward item id, reward count
EVENT(HOTEL_FREERV_UPDATE);
EVENT(HOTEL_FREERV_Life_UPDATE);
EVENT(HOTEL_SPECIALOFFER_UPDATE, int);  // offer id
EVENT(HOTEL_SPECIALOFFER_PAY, int);  // offer id
EVENT(HOTEL_SPECIALOFFER_CLOSEALL);
EVENT(HOTEL_PIGGYBANK_ADD);
EVENT(HOTEL_PurchaseSuccess_MonthlyCard, std::shared_ptr<PrivilegeCardBase>);
EVENT(HOTEL_PurchaseSuccess_PermanentCard, std::shared_ptr<PrivilegeCardBase>);
EVENT(HOTEL_PurchaseSuccess_Recall, std::shared_ptr<BundleRecall>);
EVENT(HOTEL_RemoveButton_RecallBundle, bool);  // false
EVENT(HOTEL_RemoveButton_RecallTask, bool);  // false
EVENT(HOTEL_PurchaseSuccess_Valentine, int);  // token count
EVENT_AS(HOTEL_CHRISTMAS_BUYSUCCESS, "HOTEL_CHRISTMAS_BUY");
EVENT(HOTEL_LEVELRUSH_NEXTDAY);
EVENT(HOTEL_LEVEL_TASKTIMEOUT, int);  // task value
EVENT(CLAIM_DAILY_BONUS, int);  // day
EVENT(EventBattlePassStateUpdate, int);  // previous state
EVENT(EventBattlePassBuyGoldenTicket);
EVENT(EventBattlePassBuyLevelBundle, int, int, float);  // bundle id, pass level, progress
EVENT(EventBattlePassCloseRewardUI, int, int, bool);  // reward type or -1, level, golden
EVENT(EventBattlePassClaimedRewards, std::shared_ptr<ClaimedPassRewards>);
EVENT(EventBattlePassCoinsFly, int);  // count
EVENT(OnBattlePassMainUIShow);
EVENT(OnBattlePassMainUIHide);
EVENT(OnEasterEggExchangeSuccess);

// Social
EVENT(REFRESH_FACEBOOK_FRIENDS);
EVENT(REFRESH_FRIEND_MAIL);
EVENT(REFRESH_SYSTEM_MAIL);
EVENT(REFRESH_MAILBOX_VISIBLE);
EVENT(CLAIMED_FRIEND_GIFT, std::string);  // gift id
EVENT(REPLIED_FRIEND_GIFT, std::string);  // gift id
EVENT(CLAIMED_SYSTEM_MAIL_REWARD, std::string);  // mail id
EVENT(SENTTO_FRIEND_GIFT, std::vector<std::string>);  // Facebook ids
EVENT(ASKEDFOR_FRIEND_GIFT, std::vector<std::string>);  // Facebook ids

// Home decoration
EVENT_AS(OnEnterRoom, "HOME_ONENTERROOM");
EVENT_AS(ONBuyNodeSuccess, "HOME_ONBUYNODESUCCESS", int, int);  // room, node
EVENT_AS(BuyDecoItemSuccess, "BUY_DECO_ITEM_Success ", int);  // node
EVENT_AS(OnCompleteRoom, "HOME_ONCOMPLETEROOM", int);  // room
EVENT_AS(OnUnlockMap, "HOME_ONUNLOCKMAP", int);  // map
EVENT_AS(OnDecoItemChange, "HOME_ONDECOITEMCHANGE", DecoItemChange);
EVENT_AS(ONNodeFirstPurchased, "HOME_ONNodeFirstPurchased", DecoItemChange);
EVENT_AS(ONNodeFirstPurchasedDialogue, "HOME_ONNODEFIRSTITEMPURCHASEDDIALOGUE", int, int, std::function<void()>);  // room, node, what follows
EVENT_AS(ONOpenSelectPanel, "HOME_ONOPENSELECTPANEL");
EVENT_AS(OnDecorShowSelectPanel, "HOME_OnDecorShowSelectPanel");
EVENT_AS(OnDecorBackToMainUIState, "HOME_OnDecorBackToMainUIState");
EVENT_AS(OnSelectComfirm, "HOME_OnSelectComfirm", bool);  // it is wallpaper
EVENT_AS(OnDecoSelectChange, "HOME_OnDecoSelectChange");
EVENT_AS(OnRoomClean, "HOME_OnRoomClean");
EVENT_AS(OnRoomCompleteShow, "HOME_OnRoomCompleteShow");
EVENT_AS(OnRoomCompleteItemDrop, "HOME_OnRoomCompleteItemDrop", bool);  // it is wallpaper
EVENT_AS(OnRoomCompleteFlashLight, "HOME_OnRoomCompleteFlashLight");
EVENT_AS(OnBubbleShow, "HOME_OnBubbleShow");
EVENT_AS(OnUpdateSuggestNode, "HOME_OnUpdateSuggestNode");
EVENT_AS(OnBluePrintShow, "HOME_OnBluePrintShow");
EVENT_AS(OnBluePrintShowOver, "HOME_OnBluePrintShowOver");
EVENT_AS(HideBubbleStarBoard, "Home_HIDESTARBOARD", std::optional<int>);  // node, or -1 for none; empty when a window opens over the rooms
EVENT_AS(OnFlyReputationExp, "Home_OnFlyReputationExp");
EVENT_AS(OnFlyReputationExpAttach, "Home_OnFlyReputationExpAttach");
EVENT_AS(OnHomeUIInitOver, "ON_ROOM_UI_INIT_OVER");
EVENT_AS(OnShowBubbleEvent, "UI_OnShowBubbleEvent");
EVENT(CHECKMODEL_BEFORE_GUIDE_CHECK);

// User interface
EVENT_AS(UIPointerUpEvent, "UI_POINTER_UP_EVENT", engine::PointerEvent);  // these four: presses that no window took
EVENT_AS(UIClickEvent, "UI_CLICK_EVENT", engine::PointerEvent);
EVENT_AS(UIOnDragEvent, "UI_DRAG_EVENT", engine::PointerEvent);
EVENT_AS(UIEndDragEvent, "UI_END_DRAG_EVENT", engine::PointerEvent);
EVENT_AS(OnMainUIHide, "UI_ONMAINUIHIDE");
EVENT_AS(OnMainUIShow, "UI_ONMAINUISHOW");
EVENT_AS(OnOpenWindow, "UI_ONOPENWINDOW");
EVENT_AS(OnResetUI, "UI_OnResetUI");

// Developer tools
EVENT(DebugModelRefreshUI, int);  // storage configuration index

// Not sent by anybody yet
EVENT(COIN_CHANGED);
EVENT(DIAMOND_CHANGED);
EVENT(GUIDE_TOUCHED_MASK);
EVENT(GUEST_FINISH_SERVICE);
EVENT(HOTEL_KEEP_WIN_START);
EVENT_AS(OnLevelRewardShow, "HOME_ONLEVELREWARDSHOW");
EVENT_AS(OnHomeFsmEnterRoom, "HOME_OnHomeFsmEnterRoom");
EVENT(MAIN_UI_COMMON_BUTTON_LIST_UPDATE);
EVENT(REMOVE_BUTTON_FROM_COMMON_LIST);
EVENT(SALE_UPDATE);
EVENT_AS(UIEventDispatcherRefresh, "UI_EVENT_DISPATCHER_REFRESH");

}  // namespace EventEnum

namespace FashionEventConst {
EVENT_AS(Gain, "Fashion_Gain", int);  // outfit id
EVENT_AS(TakeOn, "Fashion_TakeOn", EmployeeType, int);  // whose, outfit id
}  // namespace FashionEventConst

// clang-format on

#undef EVENT
#undef EVENT_AS

}  // namespace Vantrel
