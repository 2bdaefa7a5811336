// The one way by which reports reach the server: they wait in a queue, with a copy on the device, and leave in batches.
//
//   BIManager::SendCommonGameEvent(Protocol::BiEventCommon::COMMON_GAME_EVENT_TYPE_LOGIN_START);
//
// What only this game reports goes through HotelBI (hotel_bi.h). docs/reports.md tells what becomes of a report.
#pragma once

#include <cstdint>
#include <deque>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/worker.h"
#include "game/framework/manager.h"
#include "game/protocol/extra_rows.h"
#include "game/protocol/messages.h"

namespace VantrelSDK::Network::API::Protocol {
class BiEventCommon_ErrorEvent;
class CSendEvents;
// game/protocol/bi.pb.h, in source files
enum BiEventCommon_CommonGameEventType : int;
enum BiEventCommon_CommonOpsEventAction : int;
enum BiEventCommon_CommonMonetizationAdEventType : int;
enum BiEventCommon_CommonMonetizationAdEventFailedReason : int;
enum BiEventCommon_CommonMonetizationAdEventPlacement : int;
enum BiEventCommon_CommonMonetizationIAPEventType : int;
enum BiEventCommon_CommonMonetizationIAPEventFailedReason : int;
}  // namespace VantrelSDK::Network::API::Protocol

namespace Vantrel {

class BIManager : public Manager<BIManager> {
 public:
  using Texts = std::vector<std::string>;

  // ---- from any thread
  static void SendEvent(const Protocol::Message& payload);        // BiEventCommon or BiEventBrightvale
  static void SendCommonEvent(const Protocol::Message& record);   // one of those in BiEventCommon; another one throws
  static void SendCommonGameEvent(Protocol::BiEventCommon_CommonGameEventType type, const Texts& params = {});
  static void SendCommonOpsEvent(const std::string& eventType, const std::string& eventId,
                                 Protocol::BiEventCommon_CommonOpsEventAction action, const Texts& params = {});
  static void SendCommonMonetizationAdEvent(Protocol::BiEventCommon_CommonMonetizationAdEventType type,
                                            const std::string& placement,
                                            Protocol::BiEventCommon_CommonMonetizationAdEventFailedReason reason,
                                            const Texts& params = {});
  static void SendCommonMonetizationAdEvent(Protocol::BiEventCommon_CommonMonetizationAdEventType type,
                                            Protocol::BiEventCommon_CommonMonetizationAdEventPlacement placement,
                                            Protocol::BiEventCommon_CommonMonetizationAdEventFailedReason reason,
                                            const Texts& params = {});
  static void SendCommonMonetizationIAPEvent(Protocol::BiEventCommon_CommonMonetizationIAPEventType type,
                                             const std::string& placement,
                                             Protocol::BiEventCommon_CommonMonetizationIAPEventFailedReason reason,
                                             const std::string& productId, const std::string& transactionId,
                                             const Texts& params = {});
  static void SendErrorEvent(const Protocol::BiEventCommon_ErrorEvent& error);  // eleven in ten seconds at most

  // ---- on the main loop
  // Faults that LogException logs are reported by themselves. `protocol`: the command that was under way. What has led to the fault
  // (std::throw_with_nested) comes along, four deep.
  static void SendException(const std::exception& fault, int depth = 0, const std::string& protocol = "");
  void LocalBackupImmediately();  // before the player may leave the game, as for an advertisement

  // Game events that other services hear of, too. By the name in the schema, or as DisplayName gives it.
  void AddThirdPartyTrackingConfig(std::string_view gameEvent, const ThirdPartyTrackingConfig& config);  // throws: there is one
  const ThirdPartyTrackingConfig* GetThirdPartyTrackingConfig(std::string_view gameEvent) const;  // nullptr: nobody does

  void InitImmediately() override;
  void OnFirstFrame() override;
  void OnFrame(float deltaTime) override;
  void OnPause(bool pause) override;
  void OnDestroy() override;

 private:
  using Event = std::shared_ptr<const std::string>;  // a BiEvent, encoded
  struct Batch {
    std::string common;  // for those that lack one
    std::vector<Event> events;
  };

  static void ReportFault(const std::exception& fault, int depth, const std::string& protocol, const std::string& place);
  static void HearFault(std::string_view place);
  void Add(const Protocol::Message& payload);
  Event TakeOldest();
  void Restore();
  void TickSession();
  void Track(const Protocol::Message& payload) const;
  void SendBatch();
  Routine<> SendUntilAnswered(std::shared_ptr<const Batch> batch);

  std::deque<Event> queue_;  // the oldest first
  // The copy on the device follows by what has changed: to go through thousands of events would cost a frame too much.
  std::vector<Event> added_;
  std::size_t taken_ = 0;
  std::shared_ptr<std::deque<Event>> copy_ = std::make_shared<std::deque<Event>>();  // for the thread that writes it alone
  bool isBackedUp_ = true;
  float sinceSession_ = 0, sinceBackup_ = 0, sinceBatch_ = 0;  // seconds of game time
  std::uint64_t errorWindow_ = 0;  // ten seconds each
  int errors_ = 0;  // in it
  std::map<std::string, ThirdPartyTrackingConfig> tracked_;
  engine::Worker worker_;  // puts batches together
};

extern template class Manager<BIManager>;

// Puts the payload where the record has a place for its type; throws when there is none.
void PutInto(Protocol::Message& record, const Protocol::Message& payload);

}  // namespace Vantrel
