// The names of all events that EventDispatcher delivers, with what they carry: the values of a CommonEvent, the datas of a
// BaseEvent, or a class of their own (event_types.h). Several names end in a blank: use them as they stand.
#pragma once

namespace Vantrel::EventEnum {

#define EVENT(name) inline constexpr char name[] = #name
#define EVENT_AS(name, text) inline constexpr char name[] = text

// Start-up, account, downloads and main screen
EVENT_AS(GDPR_ACCEPTED, "PRIVACY_ACCEPTED");  // PrivacyAcceptedEvent
EVENT_AS(GDPR_REFUSED, "PRIVACY_REFUSED");  // PrivacyRefusedEvent
EVENT(SCREEN_ORIENTATION_CHANGED);  // ScreenOrientationChangedEvent
EVENT(SPEED_UP_LOADING_ANIMATION);  // SpeedUpLoadingAnimation (SkeletonTimeScale)
EVENT(DOWNLOAD_FINISH);  // DownloadFinishEvent
EVENT(DOWNLOAD_ERROR);  // DownloadFileError
EVENT(DYNAMIC_DOWNLOAD_REFRESH_EVENT);  // datas [the pack's info, with its state and progress]
EVENT(ServerTimeInitialised);  // ServerTimeInitialisedEvent
EVENT(LOGIN_STATE_CHANGED);
EVENT(USER_GROUP_INIT_FINISHED);
EVENT(ACTIVITY_UPDATE);  // ActivityUpdateEvent or nothing
EVENT(MAIN_UI_ACTIVITY_BUTTON_LIST_UPDATE);  // MainUIActivityButtonListUpdateEvent
EVENT(REMOVE_BUTTON_FROM_ACTIVITY_LIST);  // RemoveButtonFromActivityListEvent (ButtonType)
EVENT(STORE_SALE_UPDATE);  // StoreSaleUpdateEvent
EVENT(REDPOINT);  // RedPointEvent (Index, Value)

// Currencies and items
EVENT(CHANGE_GOLD);  // int world id, int coins, int change, 2 bools; int coins, int 0; nothing
EVENT(CHANGE_DIAMOND);  // int current diamonds, int change or 0
EVENT(CHANGE_ENERGY);  // bool unlimited, int energy, int change; or int energy, int 0
EVENT(CHANGE_ITEM);  // int item id, int new count, int change or 0
EVENT(CHANGE_ITEM_USE);  // int item id
EVENT(ENERGY_CHANGED);  // EnergyChangedEvent
EVENT(STAR_CHANGED);
EVENT(HOTEL_SHOW_TIP);  // 3D position, string text
EVENT(HOTEL_CLAIM_REWARD);
EVENT_AS(OnUpdateCurrency, "HOME_OnUpdateCurrency");
EVENT_AS(OnFlyStarAudio, "UI_OnFlyStar ");
EVENT_AS(OnFlyStarOverAudio, "UI_OnFlyStarOver ");

// Level, guests, staff and facilities
EVENT(GAME_START);
EVENT(GAME_END);  // bool: false when the player leaves a lost level for the upgrades
EVENT(GAMEDATA_CHANGE);
EVENT(CLEAN_LEVEL);
EVENT(HotelLevelStart);  // int level id
EVENT(HotelLevelSuccess);  // HotelLevelCollection level
EVENT(HotelLevelFail);  // HotelLevelCollection level
EVENT(HotelLevelEnd);
EVENT(HOTEL_LEVEL_PASS);  // int level id
EVENT(HOTEL_LEVEL_FAILD);
EVENT(HOTEL_LEVEL_PASS_CONTINUE);
EVENT(HOTEL_KEEP_WIN_END);
EVENT(GUEST_ENTER);  // Guest guest
EVENT(GUEST_EXIT);  // Guest guest
EVENT(GUEST_ARRIVED_REST_ZONE);  // Guest guest
EVENT(HOTEL_LOVER_CALL_ORDER);  // Guest guest
EVENT_AS(HOTEL_CALL_GOLD_ORDER, "HOTEL_GUEST_GOLD_ORDER");  // Guest guest
EVENT(HOTEL_CALL_LEVEL_RUSH_ORDER);  // Guest guest
EVENT(MISS_ORDER);  // Guest guest
EVENT(MISS_GUEST);  // Guest guest
EVENT(ON_UNMATHCH_ROOM);  // Guest guest
EVENT(GUEST_CALL_SPECIAL_SERVICE);  // int tool id, Guest guest
EVENT(GUEST_CALL_VENDING_SERVICE);  // int tool id, Guest guest
EVENT(GUEST_ENTER_ROOM);  // Guest guest, RoomComponent room
EVENT(GUEST_FROM_ROOM_INTO_HOTSPRING);  // Guest guest, RoomComponent room
EVENT(GUEST_FROM_HOTSPRING_BACK_ROOM);  // Guest guest, RoomComponent room
EVENT(GUEST_FINISH);  // Guest guest
EVENT(GUEST_LIKE);  // Guest guest
EVENT(GUEST_SMILE);  // Guest guest
EVENT(ADD_LOVE_VALUE);  // int love value
EVENT(FINISH_ROOM_SERVICE);  // GeneratorRoomServiceInfo order
EVENT(GENERTE_ROOM_SERVICE);  // RoomServiceGeneratorItem item
EVENT(ROOM_SERVICE_GENERATOR_START);
EVENT(ROOM_SERVICE_GENERATOR_STOP);
EVENT(CLICK_HOTEL_COMPONENT);  // HotelBaseComponent facility
EVENT(DO_WORK_START);  // HotelBaseComponent facility
EVENT(DO_WORK_DONE);  // HotelBaseComponent facility
EVENT_AS(ROOM_USE, "ROOM_BOOK");  // RoomComponent room
EVENT(HOTEL_NEEDITEM);  // int item id
EVENT(HOTEL_NEEDAREA);  // int related area id
EVENT(TAKE_GOODS);  // EmployeeType, HandType, HotelItemData
EVENT(USE_GOODS);  // EmployeeType, HandType, HotelItemData
EVENT(THROW_GOODS);  // EmployeeType, HandType, HotelItemData
EVENT(ON_CANCEL_MOVE_STEP);
EVENT(HOTEL_GAMEGUIDE_START);  // int guide id
EVENT(HOTEL_GAMEGUIDE_END);  // int guide id
EVENT(GUIDE_GAME_EVENT);  // HotelGuideGameEvent (GuideEventType, ParamId, EndAction)
EVENT(OnStartLevelBeforeTransScene);
EVENT(OnCloseLevelObjInRoom);
EVENT(HOTEL_COMPONENT_UNLOCK);  // int facility item id
EVENT(HOTEL_UPGRADE_START);  // int upgrade record id
EVENT(HOTELCOMPONENT_UPGRADE);  // int upgrade record id
EVENT(HOTEL_LEVELREWARD_REFRESH);
EVENT(HOTEL_MAPTIMEREWARD_UNLOCK);  // int map id

// Store, ads and live operations
EVENT(HOTEL_PURCHASE_SUCCESS);  // int shop item id
EVENT(HOTEL_CLAIM_FREE_SUCCESS);  // int shop item id
EVENT(HOTEL_ADSTASK_INIT_DONE);
EVENT(HOTEL_ADSTASK_NEW);
EVENT(HOTEL_ADSTASK_FINISH_ONE);  // bool success, int reward item id, int reward count
EVENT(HOTEL_FREERV_UPDATE);
EVENT(HOTEL_FREERV_Life_UPDATE);
EVENT(HOTEL_SPECIALOFFER_UPDATE);  // int offer id
EVENT(HOTEL_SPECIALOFFER_PAY);  // int offer id
EVENT(HOTEL_SPECIALOFFER_CLOSEALL);
EVENT(HOTEL_PIGGYBANK_ADD);
EVENT(HOTEL_PurchaseSuccess_MonthlyCard);  // PrivilegeCardBase card
EVENT(HOTEL_PurchaseSuccess_PermanentCard);  // PrivilegeCardBase card
EVENT(HOTEL_PurchaseSuccess_Recall);  // BundleRecall bundle
EVENT(HOTEL_RemoveButton_RecallBundle);  // bool false
EVENT(HOTEL_RemoveButton_RecallTask);  // bool false
EVENT(HOTEL_PurchaseSuccess_Valentine);  // int token count
EVENT_AS(HOTEL_CHRISTMAS_BUYSUCCESS, "HOTEL_CHRISTMAS_BUY");
EVENT(HOTEL_LEVELRUSH_NEXTDAY);
EVENT(HOTEL_LEVEL_TASKTIMEOUT);  // int task value
EVENT(CLAIM_DAILY_BONUS);  // ClaimDailyBonusEvent (Day)
EVENT(EventBattlePassStateUpdate);  // datas [int previous state]
EVENT(EventBattlePassBuyGoldenTicket);
EVENT(EventBattlePassBuyLevelBundle);  // datas [int bundle id, int pass level, float progress]
EVENT(EventBattlePassCloseRewardUI);  // datas [int reward type, int level, bool golden] or nothing
EVENT(EventBattlePassClaimedRewards);  // datas [the claimed rewards, bool golden, table of rewards]
EVENT(EventBattlePassCoinsFly);  // EventBattlePassCoinsFly (count)
EVENT(OnBattlePassMainUIShow);
EVENT(OnBattlePassMainUIHide);
EVENT(OnEasterEggExchangeSuccess);

// Social
EVENT(REFRESH_FACEBOOK_FRIENDS);  // RefreshFacebookFriendsEvent
EVENT(REFRESH_FRIEND_MAIL);  // RefreshFriendMailEvent
EVENT(REFRESH_SYSTEM_MAIL);  // RefreshSystemMailEvent
EVENT(REFRESH_MAILBOX_VISIBLE);  // RefreshMailboxVisible
EVENT(CLAIMED_FRIEND_GIFT);  // ClaimedFriendGiftEvent (GiftId)
EVENT(REPLIED_FRIEND_GIFT);  // RepliedFriendGiftEvent (GiftId)
EVENT(CLAIMED_SYSTEM_MAIL_REWARD);  // ClaimedSystemMailRewardEvent (MailId)
EVENT(SENTTO_FRIEND_GIFT);  // SenttoFriendGiftEvent (FacebookIds)
EVENT(ASKEDFOR_FRIEND_GIFT);  // AskedforFriendGiftEvent (FacebookIds)

// Home decoration
EVENT_AS(OnEnterRoom, "HOME_ONENTERROOM");
EVENT_AS(ONBuyNodeSuccess, "HOME_ONBUYNODESUCCESS");  // datas [int room, int node]
EVENT_AS(BuyDecoItemSuccess, "BUY_DECO_ITEM_Success ");  // BuyDecoItemEvent: datas [int node]
EVENT_AS(OnCompleteRoom, "HOME_ONCOMPLETEROOM");  // datas [int room]
EVENT_AS(OnUnlockMap, "HOME_ONUNLOCKMAP");  // datas [int map]
EVENT_AS(OnDecoItemChange, "HOME_ONDECOITEMCHANGE");  // datas [int room, unsigned times entered, int node, int item, reason]
EVENT_AS(ONNodeFirstPurchased, "HOME_ONNodeFirstPurchased");  // datas [int room, unsigned times entered, int node, int item]
EVENT_AS(ONNodeFirstPurchasedDialogue, "HOME_ONNODEFIRSTITEMPURCHASEDDIALOGUE");  // datas [int room, int node, what follows]
EVENT_AS(ONOpenSelectPanel, "HOME_ONOPENSELECTPANEL");
EVENT_AS(OnDecorShowSelectPanel, "HOME_OnDecorShowSelectPanel");
EVENT_AS(OnDecorBackToMainUIState, "HOME_OnDecorBackToMainUIState");
EVENT_AS(OnSelectComfirm, "HOME_OnSelectComfirm");  // datas [bool: the node's change type is 1]
EVENT_AS(OnDecoSelectChange, "HOME_OnDecoSelectChange");
EVENT_AS(OnRoomClean, "HOME_OnRoomClean");
EVENT_AS(OnRoomCompleteShow, "HOME_OnRoomCompleteShow");
EVENT_AS(OnRoomCompleteItemDrop, "HOME_OnRoomCompleteItemDrop");  // datas [bool: the node's change type is 1]
EVENT_AS(OnRoomCompleteFlashLight, "HOME_OnRoomCompleteFlashLight");
EVENT_AS(OnBubbleShow, "HOME_OnBubbleShow");
EVENT_AS(OnUpdateSuggestNode, "HOME_OnUpdateSuggestNode");
EVENT_AS(OnBluePrintShow, "HOME_OnBluePrintShow");
EVENT_AS(OnBluePrintShowOver, "HOME_OnBluePrintShowOver");
EVENT_AS(HideBubbleStarBoard, "Home_HIDESTARBOARD");  // datas [int node or -1]; nothing when a window opens over the rooms
EVENT_AS(OnFlyReputationExp, "Home_OnFlyReputationExp");
EVENT_AS(OnFlyReputationExpAttach, "Home_OnFlyReputationExpAttach");
EVENT_AS(OnHomeUIInitOver, "ON_ROOM_UI_INIT_OVER");
EVENT_AS(OnShowBubbleEvent, "UI_OnShowBubbleEvent");
EVENT(CHECKMODEL_BEFORE_GUIDE_CHECK);

// User interface
EVENT_AS(UIPointerUpEvent, "UI_POINTER_UP_EVENT");  // UIPointerUpEvent: datas [pointer data]
EVENT_AS(UIClickEvent, "UI_CLICK_EVENT");  // UIPointerClickEvent: datas [pointer data]
EVENT_AS(UIOnDragEvent, "UI_DRAG_EVENT");  // UIOnDragEvent: datas [pointer data]
EVENT_AS(UIEndDragEvent, "UI_END_DRAG_EVENT");  // UIEndDragEvent: datas [pointer data]
EVENT_AS(OnMainUIHide, "UI_ONMAINUIHIDE");
EVENT_AS(OnMainUIShow, "UI_ONMAINUISHOW");
EVENT_AS(OnOpenWindow, "UI_ONOPENWINDOW");
EVENT_AS(OnResetUI, "UI_OnResetUI");

// Developer tools
EVENT(DebugModelRefreshUI);  // datas [int storage configuration index]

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

#undef EVENT
#undef EVENT_AS

}  // namespace Vantrel::EventEnum
