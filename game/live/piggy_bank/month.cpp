// The piggy bank in the month of tools/month.
#include "tools/month/month.h"
#include "game/live/piggy_bank/piggy_bank_windows.h"
#include "game/ui/windows/ui_manager.h"

namespace Vantrel {

static void LookIntoTheFullPig() {
  const PiggyBankActivityModel& pig = PiggyBankActivityModel::Instance();
  if (pig.GetConfig() && pig.GetRewardDiamondNumber() == pig.GetConfig()->RewardUp)
    UIManager::Instance().Open<PiggyBankMainUIController>();
}

static const DueWindows kPig = {
    {"PiggyBank/PiggyBankRewardAni", Called("piggy bank"), "", LookIntoTheFullPig},
    {"PiggyBank/PiggyBankMainUI", Called("the full pig"), "PiggyBankMainUI/BottomGroup/BuyButton"},
};

}  // namespace Vantrel
