// Facebook with the accounts of the game's development server: /people
#include <algorithm>

#include "engine/base/clock.h"
#include "engine/base/files.h"
#include "engine/base/json.h"
#include "engine/base/json_tree.h"
#include "engine/platform/app.h"
#include "game/plugins/sign_in_services.h"
#include "game/plugins/standin/test_services.h"
#include "game/plugins/test_screens.h"

namespace Vantrel {
namespace {

constexpr char kFile[] = "test_facebook.json";
constexpr std::int64_t kTwoMonths = 60ll * 24 * 3600 * 1000;

struct Kept {  // who is logged in
  DESCRIBED(Kept);
  FIELD(std::string, Token);
  FIELD(std::string, UserId);
  FIELD(std::vector<std::string>, Permissions);
  FIELD(std::int64_t, Expires);
};

class TestFacebook : public FacebookService {
 public:
  void Initialize(std::function<void()> done, std::function<void(bool)> onGameShown) override {
    onGameShown_ = std::move(onGameShown);
    if (!DataFolder().empty())
      if (auto text = Folder(DataFolder()).Read(kFile)) FromJson(kept_, *text);
    later_([=, this] {
      isInitialized_ = true;
      done();
    });
  }
  bool IsInitialized() const override { return isInitialized_; }
  std::string AppId() const override { return "test"; }

  std::optional<Token> CurrentToken() const override {
    if (kept_.Token.empty()) return std::nullopt;
    return Token{kept_.Token, kept_.UserId, kept_.Permissions, kept_.Expires};
  }
  void LogIn(const Texts& permissions, bool, Answered answered) override {
    Ask("", [=, this](const Answer& people) {
      if (!people.error.empty()) return answered(people);
      const auto all = ParseTree(people.text).value("data", nlohmann::ordered_json::array());
      std::vector<TestAccount> accounts;
      for (const auto& each : all)
        accounts.push_back(
            {each.at("id"), each.at("name"), each.at("picture").at("data").at("url"), each.at("level"), each.at("friends")});
      onGameShown_(false);
      TheTestScreens().signIn(accounts, later_.IfAlive([=, this](const std::string& id) {
        onGameShown_(true);
        for (const auto& each : all)
          if (each.at("id") == id) Keep({each.at("facebook_token"), id, permissions, Time().UtcMillis() + kTwoMonths});
        later_([=] { answered({.cancelled = id.empty()}); });
      }));
    });
  }
  void LogOut() override { Keep({}); }
  bool HasDataAccess() const override { return testServices.sharesFriends; }
  void RenewDataAccess(std::function<void(bool)> done) override {
    later_([=] { done(testServices.sharesFriends = true); });
  }

  void Get(const std::string& path, Answered answered) override {
    if (path.starts_with("me/friends")) return Ask("/me/friends?access_token=" + kept_.Token, std::move(answered));
    if (!path.starts_with("/me?")) return later_([=] { answered({.text = R"({"data": []})"}); });
    Ask("", [=, this](const Answer& people) {
      Answer me{.error = people.error};
      if (people.error.empty())
        for (const auto& each : ParseTree(people.text).value("data", nlohmann::ordered_json::array()))
          if (each.at("id") == kept_.UserId) me.text = each.dump();
      answered(me);
    });
  }
  void Post(const std::string& path, const Fields& form, Answered answered) override {
    std::string line = path;
    for (const auto& [key, value] : form) line += Cat(" ", key, "=", value);
    LogService("facebook", line);
    later_([=] { answered({.text = R"({"success": true})"}); });
  }
  void ShowAppRequest(const std::string& message, Answered answered) override {
    Post("apprequests", {{"message", message}}, answered);
  }
  void ShareLink(const std::string& link, const std::string& title, const std::string& description, const std::string&) override {
    LogService("facebook", Cat("shares ", link, " ", title, " ", description));
    later_([=] { TheTestScreens().share(link); });
  }
  void ActivateApp() override { LogService("facebook", "the game starts"); }
  void LogAppEvent(const std::string& name, double, const Fields& parameters) override {
    std::string line = name;
    for (const auto& [key, value] : parameters) line += Cat(" ", key, "=", value);
    LogService("facebook", line);
  }

 private:
  void Keep(Kept kept) {
    kept_ = std::move(kept);
    if (!DataFolder().empty()) Folder(DataFolder()).Write(kFile, ToJson(kept_));
  }
  void Ask(const std::string& page, Answered answered) {
    if (!testServices.signsIn) return later_([=] { answered({.error = "out of order"}); });
    later_.Ask("/people" + page, [=](const std::optional<std::string>& text) {
      if (!text) return answered({.error = "there is no network"});
      const auto read = ParseTree(*text);
      answered(
          {.error = read.is_object() && read.contains("error") ? read["error"].value("message", "refused") : "", .text = *text});
    });
  }

  Kept kept_;
  std::function<void(bool shown)> onGameShown_;
  bool isInitialized_ = false;
  Later later_;
};

const bool isThere =
    (makeFacebookService = []() -> std::unique_ptr<FacebookService> { return std::make_unique<TestFacebook>(); }, true);

}  // namespace
}  // namespace Vantrel
