// Single services tried by hand, apart from the player: a device of its own at the server, receipts, ids.
#pragma once

#include <memory>
#include <string>

namespace Vantrel {

class TestNetwork {
 public:
  // Logs the device "hello" in, reads its profile, and makes one when it has none. The player's own login stays.
  static void Login() { LogIn(""); }
  static void RefreshLogin() { LogIn(refreshToken); }
  static void FacebookTest(const std::string& accessToken);
  static void StorageTest();   // the profile in the log
  static void PlayerIdTest();  // a number, as players see it, and read back

  // Receipts as app stores nest them: {"Payload": "{\"json\": \"{\\\"purchaseToken\\\": ..."}
  static std::string getReceipt(const std::string& purchaseToken, const std::string& productId);
  static std::string getPurchaseToken(const std::string& receipt);
  static std::string getProductId(const std::string& receipt);

 private:
  class Disguise;
  static void LogIn(const std::string& refresh);
  static void GetProfile(std::shared_ptr<Disguise> disguise);
  static void UpdateProfile(std::shared_ptr<Disguise> disguise);
  static inline std::string token_, refreshToken;
};

}  // namespace Vantrel
