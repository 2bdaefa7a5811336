// The Chinese texts of the developer tools, by command name or English text.
#include <algorithm>

#include "game/debug/commands.h"

namespace Vantrel {

constexpr std::pair<std::string_view, std::string_view> kTexts[] = {
    // tabs of the debug window
    {"Hotel", "局外"},
    {"Level", "局内"},
    {"Offers", "优化礼包"},
    {"Level guides", "局内引导"},
    {"Guides", "局外引导"},
    {"User group", "用户分层"},
    {"Rose week", "情人节活动"},
    {"Easter", "复活节活动"},
    {"Welcome back", "回归活动"},
    {"Cards", "特权卡"},
    {"Calendar", "30日签到"},
    {"Dish of the day", "LevelRush"},
    {"Tests", "DevDebug"},
    {"Level difficulty", "关卡动态难度"},
    {"Pass", "复活节BattlePass"},
    {"Winter gifts", "圣诞节活动"},
    {"Cinema", "广告任务"},
    {"Facilities", "升级"},
    {"Sales", "商店"},
    {"Boosters", "无限道具"},
    {"Snapshots", "存档"},

    // main screen, tests of services
    {"FreeCamera", "相机"},
    {"TestLogin", "Login"},
    {"TestRefresh", "RefreshLogin"},
    {"TestFacebook", "FacebookTest"},
    {"PrintProfile", "StorageTest"},
    {"TestPlayerId", "PlayerIdTest"},
    {"LoadPicture", "TestFB"},
    {"OpenOptions", "打开DevDebug"},
    {"SetCoins", "修改金币"},
    {"SetDiamonds", "修改钻石"},
    {"AddEnergy", "增加体力"},
    {"AddEndlessEnergy", "N小时无限体力"},
    {"SetMaxLevel", "设置最大关卡"},
    {"StartLevel", "开始关卡"},
    {"AddItem", "增加道具"},
    {"ClearOutfits", "清除时装"},
    {"UnlockMap", "解锁Map"},
    {"RateUs", "Rate Us"},
    {"NotEnoughCoins", "金币不足提示"},
    {"FetchMail", "获取邮件"},
    {"CollectNow", "重置挂机奖励"},
    {"PrintProducts", "打印合并产出"},
    {"AskToWipe", "删除存档"},
    {"ClearNotifications", "清理通知红点"},
    {"FinishDeliveries", "缩减升级时间"},
    {"FetchActivities", "拉取活动"},
    {"TellActivities", "通知活动"},
    {"UpgradeAll", "一键满级"},

    // levels, offers, guides, user groups
    {"WinLevel", "通关"},
    {"LoseLevel", "失败"},
    {"FindWay", "寻路"},
    {"MeasureWay", "计算距离"},
    {"VerifyPayments", "补单"},
    {"GuidesOff", "关闭引导"},
    {"GuidesOn", "开启引导"},
    {"PrintLevelGuides", "引导完成状态"},
    {"ResetLevelGuide", "重置指定引导"},
    {"ClearLevelGuides", "清理引导"},
    {"WorldGuidesOff", "关闭引导"},
    {"WorldGuidesOn", "开启引导"},
    {"PrintGuides", "引导完成状态"},
    {"RunGuide", "执行引导"},
    {"ResetGuide", "重置指定引导"},
    {"ClearGuides", "清理引导"},
    {"Predictions", "firebase预测值"},
    {"UserGroup", "当前分层"},
    {"ChristmasBundles", "当前圣诞礼包"},
    {"ValentineBundles", "情人节礼包"},
    {"RecallBundles", "回归礼包"},
    {"CardBundles", "特权卡"},
    {"SetUserGroup", "设置分层"},
    {"SetCountry", "设置国家"},
    {"PrintGroupCache", "查看缓存"},
    {"ClearGroupCache", "清空缓存"},
    {"WipeEaster", "清空存档"},

    // facilities, sales, boosters
    {"PrintFacilities", "打印信息"},
    {"LockFacility", "重置解锁"},
    {"PrintDiscounts", "折扣"},
    {"PrintGifts", "买N送N"},
    {"PrintSales", "打印所有"},
    {"ClearSales", "清空"},
    {"PrintItems", "打印"},
    {"EndBoosters", "缩短时间"},

    // snapshots
    {"Wipe", "删除存档"},
    {"SaveSnapshot", "创建快照\n参数 1 为名称"},
    {"DeleteSnapshots", "清除所有快照"},
    {"RestoreSnapshot", "恢复快照\n参数 1 为名称"},
    {"ExportSnapshot", "导出快照\n名称, 文件"},
    {"ImportSnapshot", "导入快照\n文件, 名称"},

    // cards
    {"ClearCards", "清空特权卡"},
    {"ShiftCards", "时间偏移(day)"},
    {"CardTitles", "神秘开关"},

    // cinema
    {"PrintCinema", "打印信息"},
    {"SkipCinemaRest", "清除CD"},
    {"WatchCinemaVideo", "看广告"},
    {"ResetCinema", "重置"},

    // daily bonus
    {"NextDailyBonus", "日常"},

    // dish of the day
    {"PrintDishes", "打印"},
    {"AddFood", "新增进度"},
    {"ClearDishes", "清理"},
    {"DrawDishes", "test"},

    // easter
    {"BuyEggs", "模拟弹出购买彩蛋"},
    {"NotEnoughEggs", "模拟弹出兑换彩蛋"},

    // new version
    {"NewVersion", "模拟版本更新"},

    // offers
    {"PrintOffers", "礼包状态"},
    {"StartOffer", "开启礼包"},
    {"ClearOffers", "清空礼包"},
    {"PreviewOffer", "风格1礼包"},
    {"PreviewOffer2", "风格2礼包"},

    // pass
    {"PassState", "查看活动状态"},
    {"PassTicket", "查看黄金券状态"},
    {"OfferPass", "重新加载活动"},
    {"ForgetPassNotices", "删除弹出缓存\n参数1: 指定状态"},
    {"OpenPassNotice", "弹出自动弹窗\n参数1: 指定状态"},
    {"OpenPassEnd", "弹出结束弹窗"},
    {"EndPassState", "结束当前状态"},
    {"ResetPassTicket", "重置通行证"},
    {"GivePassTicket", "开启通行证"},
    {"DeletePassRecord", "删除存档"},
    {"ForgetPassUnlock", "删除解锁缓存"},
    {"ForgetPassLevels", "删除通关记录"},
    {"ForgetPassGuide", "删除引导"},
    {"ForgetGoldenRewards", "删除黄金领奖记录"},
    {"ForgetFreeRewards", "删除免费领奖记录"},
    {"SetPassLevelUp", "设置升级缓存"},
    {"AddPassCoins", "添加战令币\n可以为负数"},

    // piggy bank
    {"LogPiggyBank", "小猪状态打印开关"},
    {"ShowPiggyReward", "领小猪奖励"},
    {"PiggyBankState", "小猪活动状态"},

    // recall
    {"BeginRecall", "重开活动"},
    {"EndRecall", "关闭活动"},
    {"FinishRecallTask", "完成任务"},
    {"ShiftRecall", "时间偏移(day)"},

    // revive present
    {"GivePinwheel", "赠送复活道具"},
    {"ForgetPresents", "清除赠送记录"},

    // rose week
    {"ClearRoseTask", "清空任务"},
    {"ClearRoseTiles", "清空拼图"},
    {"AddRoseKeys", "修改钥匙数量"},
    {"AddRoseTokens", "修改代币数量"},

    // sign in
    {"PrintCalendar", "打印"},
    {"ClearCalendar", "清空"},
    {"SetCalendarDay", "设置签到天数"},
    {"SetCalendarGift", "设置宝箱进度"},
    {"NextCalendarDay", "跨天"},

    // win streak
    {"SetWinTimes", "设置连赢次数"},

    // winter gifts
    {"WinterState", "活动是否开启"},
    {"WinterTime", "活动时间"},
    {"WinterGift", "奖励状态"},
    {"PrintWinterGifts", "打印奖励"},
    {"PrintWinterBundles", "打印礼包"},
    {"PrintWinterPrices", "打印礼包价格"},
    {"NextWinterGift", "重置领取时间"},
    {"ClearWinter", "清空活动数据"},

    // options window
    {"Bag", "背包"},
    {"_100000_Coin", "10万Coin"},
    {"_10_Star", "10Star"},
    {"_10000_Diamond", "1万Diamond"},
    {"_100_Energy", "100体力"},
    {"ClearCoin", "清空Coin"},
    {"ClearStar", "清空Star"},
    {"ClearEnergy", "清空体力"},
    {"ClearCash", "清空钻石"},
    {"AddDiamond", "+Diamond"},
    {"_Add_Star", "+10Star"},
    {"_Add_Infinite_Energy", "+1小时无限体力"},
    {"_Clear_Fragment", "清空所有碎片"},
    {"ResetCookingBoost", "归零cooking道具"},
    {"LockKeyCount", "修改钥匙数"},
    {"Ads", "广告"},
    {"ResetAds", "广告冷却重置"},
    {"ClearAdCountAndCD", "清除广告次数及CD"},
    {"GetAdmobRewardBufferCount", "AD状态"},
    {"TryShowInterstitial", "插屏"},
    {"TryShowRewardedVideo", "奖励视频"},
    {"Services", "功能测试"},
    {"ProfileConflictEvent", "存档冲突测试"},
    {"AccountLoginOtherDeviceEvent", "顶号测试"},
    {"Share", "分享链接"},
    {"SendNotification", "5s后发送本地通知"},
    {"APIManagerGetCofig", "GetConfig接口测试"},
    {"AppRequest", "FB_AppRequest接口测试"},
    {"UnlocalCurrentMapLevel", "解锁当前map关卡"},
    {"InGameMemInspect", "内存对象查看"},
    {"StarterPackReset", "重置新手礼包"},
    {"GuideID", "引导ID"},
    {"StoryID", "剧情ID"},
    {"LevelId", "关卡id"},
    {"StarMNum", "关卡星星"},
    {"BoostId", "cooking道具（1239"},
    {"State", "状态或其他"},
    {"PlayGetCoinSound", "测试多音效"},
    {"DownloadFileInfo", "download下文件信息"},
    {"ShowStorageFullPanel", "磁盘空间满的弹窗"},
    {"ANDROID_DEVICEINFO", "DeviceInfo"},
    {"Switches", "开关、快捷设置"},
    {"refreshDailyTask", "刷新日常任务"},
    {"finishAllDailyTask", "完成所有日常任务"},
    {"DebuglogSwitch", "Log开关"},
    {"Storage", "存档"},
    {"ClearStorage", "清除存盘数据"},
    {"DeleteAllStorage", "删档"},
    {"ResetSpin", "重置转盘存档"},
    {"ResetDialog", "重置剧情存档"},
    {"ClearChapterRoomStorage", "清除房间存档"},
    {"ClearPopupInterval", "清空弹窗间隔记录"},
    {"Windows", "界面"},
    {"OpenMapWindow", "开始cooking"},
    {"Debug111", "bi测试"},
    {"showNetworkLess", "无网弹窗"},
    {"OpenRateUsWindow", "rate us"},
    {"showwaiting", "waiting hide"},
    {"OpenMysteryBoxGetBuffRewardWindow", "连赢奖励活动"},
    {"OpenForceServerWindow", "强制服务器档界面"},
    {"DlgName", "界面名"},
    {"BuyShopId", "隐藏界面(界面名)"},
    {"OpenQuitWindow", "退出游戏界面"},
    {"Others", ""},  // shows only its English name
    {"TestCookingGuide", "找关卡"},
    {"RoomId", "房间id"},
    {"EnterRoom", "下载或进入房间"},
    {"IsFBVersion", "是否FB版本"},
    {"IsFBFriendVersion", "是否好友版本"},
    {"ShowDebugInfo", "显示Debug信息"},
    {"OpenQuennetGM", "打开老版GM"},
    {"UnPin", "删除pin记录"},
    {"CloseLog", "关闭LOG输出"},

    // statistics and notices
    {"Rewarded video:", "奖励视频:"},
    {"Interstitial:", "插屏广告情况:"},
    {"Next interstitial in:", "插屏CD:"},
    {"Ad buttons shown:", "广告位曝光数:"},
    {"Piggy bank button: ", "小猪按钮显示："},
    {"Piggy bank event: ", "小猪活动："},
    {"The list is in the clipboard", "输出完成，并且已复制到剪切版"},
    {"The user group has no bundles", "尚未初始化分层信息"},
};

std::string DebugText(std::string_view english) {
  const auto* text = std::ranges::find(kTexts, english, [](const auto& each) { return each.first; });
  return std::string(text == std::end(kTexts) ? english : text->second);
}

}  // namespace Vantrel
