// Events with a class of their own: it fixes the name, and its fields are what the event carries.
//
//   Send(std::make_shared<RedPointEvent>(index, count));
#pragma once

#include "game/framework/events.h"

namespace Vantrel {

template <const char* Name>
struct NamedEvent : BaseEvent {
  NamedEvent() : BaseEvent(Name) {}
};

// ---- those that carry nothing
using PrivacyAcceptedEvent = NamedEvent<EventEnum::GDPR_ACCEPTED>;
using PrivacyRefusedEvent = NamedEvent<EventEnum::GDPR_REFUSED>;
using ScreenOrientationChangedEvent = NamedEvent<EventEnum::SCREEN_ORIENTATION_CHANGED>;
using DownloadFinishEvent = NamedEvent<EventEnum::DOWNLOAD_FINISH>;  // a second after the last of a burst of files
using DownloadFileError = NamedEvent<EventEnum::DOWNLOAD_ERROR>;
using ServerTimeInitialisedEvent = NamedEvent<EventEnum::ServerTimeInitialised>;
using ActivityUpdateEvent = NamedEvent<EventEnum::ACTIVITY_UPDATE>;
using MainUIActivityButtonListUpdateEvent = NamedEvent<EventEnum::MAIN_UI_ACTIVITY_BUTTON_LIST_UPDATE>;
using MainUICommonButtonListUpdateEvent = NamedEvent<EventEnum::MAIN_UI_COMMON_BUTTON_LIST_UPDATE>;
using StoreSaleUpdateEvent = NamedEvent<EventEnum::STORE_SALE_UPDATE>;
using SaleUpdateEvent = NamedEvent<EventEnum::SALE_UPDATE>;
using RefreshFacebookFriendsEvent = NamedEvent<EventEnum::REFRESH_FACEBOOK_FRIENDS>;
using RefreshFriendMailEvent = NamedEvent<EventEnum::REFRESH_FRIEND_MAIL>;
using RefreshSystemMailEvent = NamedEvent<EventEnum::REFRESH_SYSTEM_MAIL>;
using RefreshMailboxVisible = NamedEvent<EventEnum::REFRESH_MAILBOX_VISIBLE>;

// ---- main screen
struct RedPointEvent : NamedEvent<EventEnum::REDPOINT> {
  RedPointEvent(int index, int value) : Index(index), Value(value) {}
  int Index, Value;
};
struct RemoveButtonFromActivityListEvent : NamedEvent<EventEnum::REMOVE_BUTTON_FROM_ACTIVITY_LIST> {
  explicit RemoveButtonFromActivityListEvent(int buttonType) : ButtonType(buttonType) {}
  int ButtonType;
};
struct ClaimDailyBonusEvent : NamedEvent<EventEnum::CLAIM_DAILY_BONUS> {
  explicit ClaimDailyBonusEvent(int day) : Day(day) {}
  int Day;
};

// ---- numbers that a label may count up to: CommonUtils::SetOrTweenNumberByEvent
struct NumberAnimationEvent : BaseEvent {
  using BaseEvent::BaseEvent;
  float NumberAnimationDuration = 0;  // seconds; 0: the number stands at once
};
struct EnergyChangedEvent : NumberAnimationEvent {
  EnergyChangedEvent(bool unlimited, int current, int changed)
      : NumberAnimationEvent(EventEnum::ENERGY_CHANGED),
        IsEnergyUnlimited(unlimited),
        CurrentNumber(current),
        ChangedNumber(changed) {}
  bool IsEnergyUnlimited;
  int CurrentNumber, ChangedNumber;
};
struct EventBattlePassCoinsFly : NumberAnimationEvent {
  explicit EventBattlePassCoinsFly(int count) : NumberAnimationEvent(EventEnum::EventBattlePassCoinsFly), count(count) {}
  int count;
};

// ---- guides and rooms
enum class HotelGGEventTypeEnum : int;  // of the in-level guide
struct HotelGuideGameEvent : NamedEvent<EventEnum::GUIDE_GAME_EVENT> {
  HotelGuideGameEvent(HotelGGEventTypeEnum type, int paramId) : GuideEventType(type), ParamId(paramId) {}
  HotelGGEventTypeEnum GuideEventType;
  int ParamId;
  std::function<void()> EndAction;
};
struct BuyDecoItemEvent : BaseEvent {
  explicit BuyDecoItemEvent(int nodeId) : BaseEvent(EventEnum::BuyDecoItemSuccess, {nodeId}) {}
};

// ---- friends and mail
template <const char* Name>
struct GiftEvent : NamedEvent<Name> {
  explicit GiftEvent(std::string giftId) : GiftId(std::move(giftId)) {}
  std::string GiftId;
};
using ClaimedFriendGiftEvent = GiftEvent<EventEnum::CLAIMED_FRIEND_GIFT>;
using RepliedFriendGiftEvent = GiftEvent<EventEnum::REPLIED_FRIEND_GIFT>;

template <const char* Name>
struct FriendsEvent : NamedEvent<Name> {
  explicit FriendsEvent(std::vector<std::string> facebookIds) : FacebookIds(std::move(facebookIds)) {}
  std::vector<std::string> FacebookIds;
};
using SenttoFriendGiftEvent = FriendsEvent<EventEnum::SENTTO_FRIEND_GIFT>;
using AskedforFriendGiftEvent = FriendsEvent<EventEnum::ASKEDFOR_FRIEND_GIFT>;

struct ClaimedSystemMailRewardEvent : NamedEvent<EventEnum::CLAIMED_SYSTEM_MAIL_REWARD> {
  explicit ClaimedSystemMailRewardEvent(std::string mailId) : MailId(std::move(mailId)) {}
  std::string MailId;
};

}  // namespace Vantrel
