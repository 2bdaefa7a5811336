// The names of all events that EventDispatcher delivers, with what they carry: the values of a CommonEvent, the datas of a
// BaseEvent, or a class of their own (event_types.h). Several names end in a blank: use them as they stand.
#pragma once

namespace Vantrel::EventEnum {

// Start-up, account, downloads and main screen
inline constexpr char GDPR_ACCEPTED[] = "PRIVACY_ACCEPTED";  // PrivacyAcceptedEvent
inline constexpr char GDPR_REFUSED[] = "PRIVACY_REFUSED";  // PrivacyRefusedEvent
inline constexpr char SCREEN_ORIENTATION_CHANGED[] = "SCREEN_ORIENTATION_CHANGED";  // ScreenOrientationChangedEvent
inline constexpr char SPEED_UP_LOADING_ANIMATION[] = "SPEED_UP_LOADING_ANIMATION";  // SpeedUpLoadingAnimation (SkeletonTimeScale)
inline constexpr char DOWNLOAD_FINISH[] = "DOWNLOAD_FINISH";  // DownloadFinishEvent
inline constexpr char DOWNLOAD_ERROR[] = "DOWNLOAD_ERROR";  // DownloadFileError
inline constexpr char DYNAMIC_DOWNLOAD_REFRESH_EVENT[] =
    "DYNAMIC_DOWNLOAD_REFRESH_EVENT";  // datas [the pack's info, with its state and progress]
inline constexpr char ServerTimeInitialised[] = "ServerTimeInitialised";  // ServerTimeInitialisedEvent
inline constexpr char LOGIN_STATE_CHANGED[] = "LOGIN_STATE_CHANGED";
inline constexpr char USER_GROUP_INIT_FINISHED[] = "USER_GROUP_INIT_FINISHED";
inline constexpr char ACTIVITY_UPDATE[] = "ACTIVITY_UPDATE";  // ActivityUpdateEvent or nothing
inline constexpr char MAIN_UI_ACTIVITY_BUTTON_LIST_UPDATE[] =
    "MAIN_UI_ACTIVITY_BUTTON_LIST_UPDATE";  // MainUIActivityButtonListUpdateEvent
inline constexpr char REMOVE_BUTTON_FROM_ACTIVITY_LIST[] =
    "REMOVE_BUTTON_FROM_ACTIVITY_LIST";  // RemoveButtonFromActivityListEvent (ButtonType)
inline constexpr char STORE_SALE_UPDATE[] = "STORE_SALE_UPDATE";  // StoreSaleUpdateEvent
inline constexpr char REDPOINT[] = "REDPOINT";  // RedPointEvent (Index, Value)

// Currencies and items
inline constexpr char CHANGE_GOLD[] =
    "CHANGE_GOLD";  // int world id, int coins, int change, bool, bool; or int coins, int 0; or nothing
inline constexpr char CHANGE_DIAMOND[] = "CHANGE_DIAMOND";  // int current diamonds, int change or 0
inline constexpr char CHANGE_ENERGY[] = "CHANGE_ENERGY";  // bool unlimited, int energy, int change; or int energy, int 0
inline constexpr char CHANGE_ITEM[] = "CHANGE_ITEM";  // int item id, int new count, int change or 0
inline constexpr char CHANGE_ITEM_USE[] = "CHANGE_ITEM_USE";  // int item id
inline constexpr char ENERGY_CHANGED[] = "ENERGY_CHANGED";  // EnergyChangedEvent (IsEnergyUnlimited, CurrentNumber, ChangedNumber)
inline constexpr char STAR_CHANGED[] = "STAR_CHANGED";
inline constexpr char HOTEL_SHOW_TIP[] = "HOTEL_SHOW_TIP";  // 3D position, string text
inline constexpr char HOTEL_CLAIM_REWARD[] = "HOTEL_CLAIM_REWARD";
inline constexpr char OnUpdateCurrency[] = "HOME_OnUpdateCurrency";
inline constexpr char OnFlyStarAudio[] = "UI_OnFlyStar ";
inline constexpr char OnFlyStarOverAudio[] = "UI_OnFlyStarOver ";

// Level, guests, staff and facilities
inline constexpr char GAME_START[] = "GAME_START";
inline constexpr char GAME_END[] =
    "GAME_END";  // bool: the level ended by itself; false when the player left a lost one for the upgrades
inline constexpr char GAMEDATA_CHANGE[] = "GAMEDATA_CHANGE";
inline constexpr char CLEAN_LEVEL[] = "CLEAN_LEVEL";
inline constexpr char HotelLevelStart[] = "HotelLevelStart";  // int level id
inline constexpr char HotelLevelSuccess[] = "HotelLevelSuccess";  // HotelLevelCollection level
inline constexpr char HotelLevelFail[] = "HotelLevelFail";  // HotelLevelCollection level
inline constexpr char HotelLevelEnd[] = "HotelLevelEnd";
inline constexpr char HOTEL_LEVEL_PASS[] = "HOTEL_LEVEL_PASS";  // int level id
inline constexpr char HOTEL_LEVEL_FAILD[] = "HOTEL_LEVEL_FAILD";
inline constexpr char HOTEL_LEVEL_PASS_CONTINUE[] = "HOTEL_LEVEL_PASS_CONTINUE";
inline constexpr char HOTEL_KEEP_WIN_END[] = "HOTEL_KEEP_WIN_END";
inline constexpr char GUEST_ENTER[] = "GUEST_ENTER";  // Guest guest
inline constexpr char GUEST_EXIT[] = "GUEST_EXIT";  // Guest guest
inline constexpr char GUEST_ARRIVED_REST_ZONE[] = "GUEST_ARRIVED_REST_ZONE";  // Guest guest
inline constexpr char HOTEL_LOVER_CALL_ORDER[] = "HOTEL_LOVER_CALL_ORDER";  // Guest guest
inline constexpr char HOTEL_CALL_GOLD_ORDER[] = "HOTEL_GUEST_GOLD_ORDER";  // Guest guest
inline constexpr char HOTEL_CALL_LEVEL_RUSH_ORDER[] = "HOTEL_CALL_LEVEL_RUSH_ORDER";  // Guest guest
inline constexpr char MISS_ORDER[] = "MISS_ORDER";  // Guest guest
inline constexpr char MISS_GUEST[] = "MISS_GUEST";  // Guest guest
inline constexpr char ON_UNMATHCH_ROOM[] = "ON_UNMATHCH_ROOM";  // Guest guest
inline constexpr char GUEST_CALL_SPECIAL_SERVICE[] = "GUEST_CALL_SPECIAL_SERVICE";  // int tool id, Guest guest
inline constexpr char GUEST_CALL_VENDING_SERVICE[] = "GUEST_CALL_VENDING_SERVICE";  // int tool id, Guest guest
inline constexpr char GUEST_ENTER_ROOM[] = "GUEST_ENTER_ROOM";  // Guest guest, RoomComponent room
inline constexpr char GUEST_FROM_ROOM_INTO_HOTSPRING[] = "GUEST_FROM_ROOM_INTO_HOTSPRING";  // Guest guest, RoomComponent room
inline constexpr char GUEST_FROM_HOTSPRING_BACK_ROOM[] = "GUEST_FROM_HOTSPRING_BACK_ROOM";  // Guest guest, RoomComponent room
inline constexpr char GUEST_FINISH[] = "GUEST_FINISH";  // Guest guest
inline constexpr char GUEST_LIKE[] = "GUEST_LIKE";  // Guest guest
inline constexpr char GUEST_SMILE[] = "GUEST_SMILE";  // Guest guest
inline constexpr char ADD_LOVE_VALUE[] = "ADD_LOVE_VALUE";  // int love value
inline constexpr char FINISH_ROOM_SERVICE[] = "FINISH_ROOM_SERVICE";  // GeneratorRoomServiceInfo order
inline constexpr char GENERTE_ROOM_SERVICE[] = "GENERTE_ROOM_SERVICE";  // RoomServiceGeneratorItem item
inline constexpr char ROOM_SERVICE_GENERATOR_START[] = "ROOM_SERVICE_GENERATOR_START";
inline constexpr char ROOM_SERVICE_GENERATOR_STOP[] = "ROOM_SERVICE_GENERATOR_STOP";
inline constexpr char CLICK_HOTEL_COMPONENT[] = "CLICK_HOTEL_COMPONENT";  // HotelBaseComponent facility
inline constexpr char DO_WORK_START[] = "DO_WORK_START";  // HotelBaseComponent facility
inline constexpr char DO_WORK_DONE[] = "DO_WORK_DONE";  // HotelBaseComponent facility
inline constexpr char ROOM_USE[] = "ROOM_BOOK";  // RoomComponent room
inline constexpr char HOTEL_NEEDITEM[] = "HOTEL_NEEDITEM";  // int item id
inline constexpr char HOTEL_NEEDAREA[] = "HOTEL_NEEDAREA";  // int related area id
inline constexpr char TAKE_GOODS[] = "TAKE_GOODS";  // EmployeeType staff kind, HandType hand, HotelItemData goods
inline constexpr char USE_GOODS[] = "USE_GOODS";  // EmployeeType staff kind, HandType hand, HotelItemData goods
inline constexpr char THROW_GOODS[] = "THROW_GOODS";  // EmployeeType, HandType, HotelItemData
inline constexpr char ON_CANCEL_MOVE_STEP[] = "ON_CANCEL_MOVE_STEP";
inline constexpr char HOTEL_GAMEGUIDE_START[] = "HOTEL_GAMEGUIDE_START";  // int guide id
inline constexpr char HOTEL_GAMEGUIDE_END[] = "HOTEL_GAMEGUIDE_END";  // int guide id
inline constexpr char GUIDE_GAME_EVENT[] = "GUIDE_GAME_EVENT";  // HotelGuideGameEvent (GuideEventType, ParamId, EndAction)
inline constexpr char OnStartLevelBeforeTransScene[] = "OnStartLevelBeforeTransScene";
inline constexpr char OnCloseLevelObjInRoom[] = "OnCloseLevelObjInRoom";
inline constexpr char HOTEL_COMPONENT_UNLOCK[] = "HOTEL_COMPONENT_UNLOCK";  // int facility item id
inline constexpr char HOTEL_UPGRADE_START[] = "HOTEL_UPGRADE_START";  // int upgrade record id
inline constexpr char HOTELCOMPONENT_UPGRADE[] = "HOTELCOMPONENT_UPGRADE";  // int upgrade record id
inline constexpr char HOTEL_LEVELREWARD_REFRESH[] = "HOTEL_LEVELREWARD_REFRESH";
inline constexpr char HOTEL_MAPTIMEREWARD_UNLOCK[] = "HOTEL_MAPTIMEREWARD_UNLOCK";  // int map id

// Store, ads and live operations
inline constexpr char HOTEL_PURCHASE_SUCCESS[] = "HOTEL_PURCHASE_SUCCESS";  // int shop item id
inline constexpr char HOTEL_CLAIM_FREE_SUCCESS[] = "HOTEL_CLAIM_FREE_SUCCESS";  // int shop item id
inline constexpr char HOTEL_ADSTASK_INIT_DONE[] = "HOTEL_ADSTASK_INIT_DONE";
inline constexpr char HOTEL_ADSTASK_NEW[] = "HOTEL_ADSTASK_NEW";
inline constexpr char HOTEL_ADSTASK_FINISH_ONE[] =
    "HOTEL_ADSTASK_FINISH_ONE";  // bool success, int reward item id, int reward count
inline constexpr char HOTEL_FREERV_UPDATE[] = "HOTEL_FREERV_UPDATE";
inline constexpr char HOTEL_FREERV_Life_UPDATE[] = "HOTEL_FREERV_Life_UPDATE";
inline constexpr char HOTEL_SPECIALOFFER_UPDATE[] = "HOTEL_SPECIALOFFER_UPDATE";  // int offer id
inline constexpr char HOTEL_SPECIALOFFER_PAY[] = "HOTEL_SPECIALOFFER_PAY";  // int offer id
inline constexpr char HOTEL_SPECIALOFFER_CLOSEALL[] = "HOTEL_SPECIALOFFER_CLOSEALL";
inline constexpr char HOTEL_PIGGYBANK_ADD[] = "HOTEL_PIGGYBANK_ADD";
inline constexpr char HOTEL_PurchaseSuccess_MonthlyCard[] = "HOTEL_PurchaseSuccess_MonthlyCard";  // PrivilegeCardBase card
inline constexpr char HOTEL_PurchaseSuccess_PermanentCard[] = "HOTEL_PurchaseSuccess_PermanentCard";  // PrivilegeCardBase card
inline constexpr char HOTEL_PurchaseSuccess_Recall[] = "HOTEL_PurchaseSuccess_Recall";  // BundleRecall bundle
inline constexpr char HOTEL_RemoveButton_RecallBundle[] = "HOTEL_RemoveButton_RecallBundle";  // bool false
inline constexpr char HOTEL_RemoveButton_RecallTask[] = "HOTEL_RemoveButton_RecallTask";  // bool false
inline constexpr char HOTEL_PurchaseSuccess_Valentine[] = "HOTEL_PurchaseSuccess_Valentine";  // int token count
inline constexpr char HOTEL_CHRISTMAS_BUYSUCCESS[] = "HOTEL_CHRISTMAS_BUY";
inline constexpr char HOTEL_LEVELRUSH_NEXTDAY[] = "HOTEL_LEVELRUSH_NEXTDAY";
inline constexpr char HOTEL_LEVEL_TASKTIMEOUT[] = "HOTEL_LEVEL_TASKTIMEOUT";  // int task value
inline constexpr char CLAIM_DAILY_BONUS[] = "CLAIM_DAILY_BONUS";  // ClaimDailyBonusEvent (Day)
inline constexpr char EventBattlePassStateUpdate[] = "EventBattlePassStateUpdate";  // datas [int previous state]
inline constexpr char EventBattlePassBuyGoldenTicket[] = "EventBattlePassBuyGoldenTicket";
inline constexpr char EventBattlePassBuyLevelBundle[] =
    "EventBattlePassBuyLevelBundle";  // datas [int bundle id, int pass level, float level progress]
inline constexpr char EventBattlePassCloseRewardUI[] =
    "EventBattlePassCloseRewardUI";  // datas [int reward type, int level, bool golden] or nothing
inline constexpr char EventBattlePassClaimedRewards[] =
    "EventBattlePassClaimedRewards";  // datas [the claimed rewards, bool golden, table of rewards]
inline constexpr char EventBattlePassCoinsFly[] = "EventBattlePassCoinsFly";  // EventBattlePassCoinsFly (count)
inline constexpr char OnBattlePassMainUIShow[] = "OnBattlePassMainUIShow";
inline constexpr char OnBattlePassMainUIHide[] = "OnBattlePassMainUIHide";
inline constexpr char OnEasterEggExchangeSuccess[] = "OnEasterEggExchangeSuccess";

// Social
inline constexpr char REFRESH_FACEBOOK_FRIENDS[] = "REFRESH_FACEBOOK_FRIENDS";  // RefreshFacebookFriendsEvent
inline constexpr char REFRESH_FRIEND_MAIL[] = "REFRESH_FRIEND_MAIL";  // RefreshFriendMailEvent
inline constexpr char REFRESH_SYSTEM_MAIL[] = "REFRESH_SYSTEM_MAIL";  // RefreshSystemMailEvent
inline constexpr char REFRESH_MAILBOX_VISIBLE[] = "REFRESH_MAILBOX_VISIBLE";  // RefreshMailboxVisible
inline constexpr char CLAIMED_FRIEND_GIFT[] = "CLAIMED_FRIEND_GIFT";  // ClaimedFriendGiftEvent (GiftId)
inline constexpr char REPLIED_FRIEND_GIFT[] = "REPLIED_FRIEND_GIFT";  // RepliedFriendGiftEvent (GiftId)
inline constexpr char CLAIMED_SYSTEM_MAIL_REWARD[] = "CLAIMED_SYSTEM_MAIL_REWARD";  // ClaimedSystemMailRewardEvent (MailId)
inline constexpr char SENTTO_FRIEND_GIFT[] = "SENTTO_FRIEND_GIFT";  // SenttoFriendGiftEvent (FacebookIds)
inline constexpr char ASKEDFOR_FRIEND_GIFT[] = "ASKEDFOR_FRIEND_GIFT";  // AskedforFriendGiftEvent (FacebookIds)

// Home decoration
inline constexpr char OnEnterRoom[] = "HOME_ONENTERROOM";
inline constexpr char ONBuyNodeSuccess[] = "HOME_ONBUYNODESUCCESS";  // datas [int room id, int node id]
inline constexpr char BuyDecoItemSuccess[] = "BUY_DECO_ITEM_Success ";  // BuyDecoItemEvent: datas [int node id]
inline constexpr char OnCompleteRoom[] = "HOME_ONCOMPLETEROOM";  // datas [int room id]
inline constexpr char OnUnlockMap[] = "HOME_ONUNLOCKMAP";  // datas [int map id]
inline constexpr char OnDecoItemChange[] =
    "HOME_ONDECOITEMCHANGE";  // datas [int room id, unsigned room entry count, int node id, int item id, the reason]
inline constexpr char ONNodeFirstPurchased[] =
    "HOME_ONNodeFirstPurchased";  // datas [int room id, unsigned room entry count, int node id, int item id]
inline constexpr char ONNodeFirstPurchasedDialogue[] =
    "HOME_ONNODEFIRSTITEMPURCHASEDDIALOGUE";  // datas [int room id, int node id, callback to run after the dialogue]
inline constexpr char ONOpenSelectPanel[] = "HOME_ONOPENSELECTPANEL";
inline constexpr char OnDecorShowSelectPanel[] = "HOME_OnDecorShowSelectPanel";
inline constexpr char OnDecorBackToMainUIState[] = "HOME_OnDecorBackToMainUIState";
inline constexpr char OnSelectComfirm[] = "HOME_OnSelectComfirm";  // datas [bool: the node's change type is 1]
inline constexpr char OnDecoSelectChange[] = "HOME_OnDecoSelectChange";
inline constexpr char OnRoomClean[] = "HOME_OnRoomClean";
inline constexpr char OnRoomCompleteShow[] = "HOME_OnRoomCompleteShow";
inline constexpr char OnRoomCompleteItemDrop[] = "HOME_OnRoomCompleteItemDrop";  // datas [bool: the node's change type is 1]
inline constexpr char OnRoomCompleteFlashLight[] = "HOME_OnRoomCompleteFlashLight";
inline constexpr char OnBubbleShow[] = "HOME_OnBubbleShow";
inline constexpr char OnUpdateSuggestNode[] = "HOME_OnUpdateSuggestNode";
inline constexpr char OnBluePrintShow[] = "HOME_OnBluePrintShow";
inline constexpr char OnBluePrintShowOver[] = "HOME_OnBluePrintShowOver";
inline constexpr char HideBubbleStarBoard[] =
    "Home_HIDESTARBOARD";  // datas [int node id, -1: none], or nothing when a window opens over the rooms
inline constexpr char OnFlyReputationExp[] = "Home_OnFlyReputationExp";
inline constexpr char OnFlyReputationExpAttach[] = "Home_OnFlyReputationExpAttach";
inline constexpr char OnHomeUIInitOver[] = "ON_ROOM_UI_INIT_OVER";
inline constexpr char OnShowBubbleEvent[] = "UI_OnShowBubbleEvent";
inline constexpr char CHECKMODEL_BEFORE_GUIDE_CHECK[] = "CHECKMODEL_BEFORE_GUIDE_CHECK";

// User interface
inline constexpr char UIPointerUpEvent[] = "UI_POINTER_UP_EVENT";  // UIPointerUpEvent: datas [pointer data]
inline constexpr char UIClickEvent[] = "UI_CLICK_EVENT";  // UIPointerClickEvent: datas [pointer data]
inline constexpr char UIOnDragEvent[] = "UI_DRAG_EVENT";  // UIOnDragEvent: datas [pointer data]
inline constexpr char UIEndDragEvent[] = "UI_END_DRAG_EVENT";  // UIEndDragEvent: datas [pointer data]
inline constexpr char OnMainUIHide[] = "UI_ONMAINUIHIDE";
inline constexpr char OnMainUIShow[] = "UI_ONMAINUISHOW";
inline constexpr char OnOpenWindow[] = "UI_ONOPENWINDOW";
inline constexpr char OnResetUI[] = "UI_OnResetUI";

// Developer tools
inline constexpr char DebugModelRefreshUI[] = "DebugModelRefreshUI";  // datas [int storage configuration index]

// Not sent by anybody yet
inline constexpr char COIN_CHANGED[] = "COIN_CHANGED";
inline constexpr char DIAMOND_CHANGED[] = "DIAMOND_CHANGED";
inline constexpr char GUIDE_TOUCHED_MASK[] = "GUIDE_TOUCHED_MASK";
inline constexpr char GUEST_FINISH_SERVICE[] = "GUEST_FINISH_SERVICE";
inline constexpr char HOTEL_KEEP_WIN_START[] = "HOTEL_KEEP_WIN_START";
inline constexpr char OnLevelRewardShow[] = "HOME_ONLEVELREWARDSHOW";
inline constexpr char OnHomeFsmEnterRoom[] = "HOME_OnHomeFsmEnterRoom";
inline constexpr char MAIN_UI_COMMON_BUTTON_LIST_UPDATE[] = "MAIN_UI_COMMON_BUTTON_LIST_UPDATE";
inline constexpr char REMOVE_BUTTON_FROM_COMMON_LIST[] = "REMOVE_BUTTON_FROM_COMMON_LIST";
inline constexpr char SALE_UPDATE[] = "SALE_UPDATE";
inline constexpr char UIEventDispatcherRefresh[] = "UI_EVENT_DISPATCHER_REFRESH";

}  // namespace Vantrel::EventEnum
