#include "game/framework/game.h"

#include <map>
#include <string_view>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/scene/world.h"
#include "game/framework/scene_fsm.h"

namespace Vantrel {

void Game::Init() {
  _fsm = std::make_unique<FSM<Game>>(*this);
  _InitSubSystems();
}

void Game::Update() {
  _subSystemManager.Update(Time().delta);
  _fsm->Update(Time().delta);
}

void Game::ChangeState(FSMState<Game>* newState, bool changeWithAnim, std::function<void()> callBack) {
  _fsm->ChangeState(newState, changeWithAnim, std::move(callBack));
}

static bool IsIn(SceneType scene) { return SceneFsm::mInstance && SceneFsm::mInstance->GetCurrSceneType() == scene; }
bool Game::IsInHome() const { return IsIn(SceneType::Home); }
bool Game::IsInMap() const { return IsIn(SceneType::Hotel); }

static Game* g_game = nullptr;
Game* Main::game() { return g_game; }

void Main::OnCreate() {
  node->SetParent(World::Get().Kept());
  game_ = _CreateGame();
  g_game = game_.get();
  if (!game_) return LogError("Framework.Main: no game instance created");
  game_->Init();
}
void Main::OnFirstFrame() {
  if (game_) game_->Start();
}
void Main::OnFrame(float) {
  if (game_) game_->Update();
}
void Main::OnPause(bool pause) {
  if (game_) game_->OnApplicationPause(pause);
}
void Main::OnDestroy() {
  if (game_) game_->Release();
  if (g_game == game_.get()) g_game = nullptr;
}

const std::vector<SubSystemPlace> kSubSystemOrder = {
    {"Framework", "ProfilerSystem"},
    {"Framework", "RoutineManager"},
    {"Framework", "RecycleSystem"},
    {"Framework", "SDKManagerPack"},
    {"Framework", "RenderTextureFactory"},
    {"Framework", "Texture2DFactory"},
    {"Framework", "CustomDownloadSubsystem"},
    {"Gameplay", "QualitySubSystem"},
    {"Gameplay", "GameSettingSubSystem"},
    {"Gameplay", "GamePauseManager"},
    {"Gameplay", "DataVisiter"},
    {"Gameplay", "CookingSubSystem"},
    {"Gameplay", "AccountSubSystem"},
    {"Gameplay", "NetworkSubSystem"},
    {"Gameplay", "NotificationSubsystem"},
    {"Gameplay", "FaceBookSubSystem"},
    {"Gameplay", "DownloadRecorder"},
    {"Gameplay", "AppleAccountSubSystem"},
    {"Gameplay", "UserData"},
    {"Gameplay", "GameplayInfoManager"},
    {"Gameplay", "RoomManager"},
    {"Gameplay", "EasterModule"},
    {"Gameplay", "LevelResVisiter"},
    {"Gameplay", "ItemFragmentSubSystem"},
    {"Gameplay", "UISubSystem"},
    {"Gameplay", "PopupSubSystem"},
    {"Gameplay", "GuideSubSystem"},
    {"Gameplay", "RedSpotSystem"},
    {"Gameplay", "PreloadSubSystem"},
};

static auto& Offers() {
  static std::map<std::string_view, std::unique_ptr<SubSystem> (*)()> offers;
  return offers;
}
void OfferSubSystem(const char* name, std::unique_ptr<SubSystem> (*make)()) { Offers()[name] = make; }

void MyGame::_InitSubSystems() {
  for (const char* group : {"Framework", "Gameplay"}) {
    if (!_subSystemManager.AddGroup(group)) return;
    for (const SubSystemPlace& place : kSubSystemOrder)
      if (std::string_view(place.group) == group)
        if (auto offer = Offers().find(place.name); offer != Offers().end()) _subSystemManager.Add("", offer->second);
  }
}

}  // namespace Vantrel
