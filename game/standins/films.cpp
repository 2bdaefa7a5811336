#include "game/standins/films.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/base/text.h"
#include "engine/scene/tween.h"
#include "engine/ui/image.h"

namespace Vantrel {

// Places are those of the drawings: pixels of a picture of 1920 x 1080, from its upper left corner to a thing's middle.
static void Put(const Ref<Node>& thing, float x, float y, float scale = 1, float turn = 0) {
  thing->position = {(x - 960) * kUnitsPerPixel, (540 - y) * kUnitsPerPixel, 0};
  thing->scale = {scale, std::abs(scale), 1};
  thing->rotation.z = turn;
}
static float Share(float second, float from, float length) { return std::clamp((second - from) / length, 0.0f, 1.0f); }
static float Between(float from, float to, float share) { return from + (to - from) * share; }
static float Swing(float second, float period, float start = 0) {
  return std::sin((second / period + start) * 2 * std::numbers::pi_v<float>);
}
static void SetAlpha(const Ref<Node>& thing, float alpha) { thing->Get<Image>()->colour.a = alpha; }

// ---- Harbour Duck Regatta

constexpr float kRaceAt = 4, kFinishAt = 11, kBumpAt = 12;

static void PutDuck(const Ref<Node>& duck, float second, float start, float x, float y, float scale) {
  constexpr float kPeriod = 1.6f, kHeight = 12, kTurn = 4;
  Put(duck, x, y + kHeight * Swing(second, kPeriod, start), scale, kTurn * Swing(second, kPeriod, start + 0.2f));
}

static void MoveRegatta(const Ref<Node>& scene, float second) {
  const Ref<Node> captain = scene->Find("Captain"), racer = scene->Find("Racer"), lady = scene->Find("Lady");
  const bool isRace = second >= kRaceAt && second < kFinishAt, isFinish = second >= kFinishAt;
  for (const char* other : {"Racer", "Lady"}) scene->Find(other)->SetActive(isRace || isFinish);
  scene->Find("Buoy")->SetActive(isRace);
  for (const Ref<Node>& duck : {captain, racer, lady}) duck->Find("Splash")->SetActive(isRace);

  // The water rises to the ducks in front.
  const float alone[] = {620, 650, 692, 776}, race[] = {620, 684, 760, 848}, finish[] = {680, 736, 748, 796};
  constexpr float kDrift = 60, kWave = 480, kMiddle = 200;
  for (int i = 0; i < 4; ++i) {
    const float drift = std::fmod(second * kDrift, kWave) * (i % 2 ? 1.0f : -1.0f);
    Put(scene->Find(Cat("Waves", i + 1)), 960 + drift, (isFinish ? finish : isRace ? race : alone)[i] + kMiddle);
  }

  if (isRace) {
    constexpr float kSpeed = 400, kInView = 9;
    const float way = kSpeed * (kInView - second);
    PutDuck(captain, second, 0, 310 + way, 690, 1.08f);
    PutDuck(racer, second, 0.35f, 962 + way, 633, 1);
    PutDuck(lady, second, 0.7f, 1458 + way, 581, 1);
  } else if (isFinish) {
    const float comes = Eased(Ease::OutCubic, Share(second, kFinishAt, 0.8f));
    const float bump = 24 * std::sin(Share(second, kBumpAt, 0.5f) * std::numbers::pi_v<float>);
    PutDuck(racer, second, 0.35f, Between(-300, 462, comes) - bump, 631, 0.9f);
    PutDuck(lady, second, 0.7f, Between(2220, 1458, comes) + bump, 631, -1.18f);
    PutDuck(captain, second, 0, Between(2300, 962, Eased(Ease::OutBack, Share(second, kFinishAt + 0.4f, 0.8f))), 642, 1);
  } else {
    PutDuck(captain, second, 0, Between(2200, 962, Eased(Ease::OutCubic, Share(second, 0, 3.2f))), 657, 0.91f);
  }
  const Ref<Node> banner = scene->Find("Banner");
  banner->SetActive(second >= kBumpAt);
  Put(banner, 960, Between(-100, 240, Eased(Ease::OutBack, Share(second, kBumpAt, 0.4f))));
}

// ---- Moonlight Tea

static void MoveTea(const Ref<Node>& scene, float second) {
  constexpr float kSecondPart = 6;
  const float way = Eased(Ease::InOutQuad, Share(second, kSecondPart, 2.5f));
  Put(scene->Find("Night"), Between(960, 776, way), 540);
  const float size = Between(0.8f, 1.9f, way);
  Put(scene->Find("Moon"), Between(1216, 960, way), Between(256, 456, way) + 160 * size, size / 0.8f);
  Put(scene->Find("Moonlight"), Between(1216, 960, way), 680);

  constexpr float kSteam = 3, kBreath = 3;
  const float steam = std::fmod(second, kSteam) / kSteam;
  Put(scene->Find("Mug"), Between(764, 652, way), 746);
  Put(scene->Find("Steam"), Between(732, 620, way), 542 - 30 * steam);
  SetAlpha(scene->Find("Steam"), std::sin(steam * std::numbers::pi_v<float>));
  const Ref<Node> cat = scene->Find("Cat");
  const float breath = 0.015f * (1 - Swing(second, kBreath, 0.25f));
  Put(cat, Between(1255, 1396, way), Between(727, 736, way) - 136 * breath, Between(1, 0.92f, way));
  cat->scale.y *= 1 + breath;

  const Ref<Node> title = scene->Find("Title");
  SetAlpha(scene->Find("Tin"), Share(second, kSecondPart + 0.5f, 1));
  title->SetActive(second >= kSecondPart + 1);
  Put(title, 960, 176, Between(0.8f, 1, Eased(Ease::OutBack, Share(second, kSecondPart + 1, 0.4f))));
}

const std::vector<Film> kFilms = {
    {"Regatta",
     15,
     "Audios/BGM/bg_activity/bg_EasterDay",
     1,
     {{0, "UI_film_regatta_1", 54}, {kRaceAt, "UI_film_regatta_2", 54}, {kFinishAt, "UI_film_regatta_3", 37}},
     MoveRegatta},
    {"Tea", 12, "Audios/BGM/bgm_map11/bg_room", 0.5f, {{0, "UI_film_tea_1", 45.5f}, {7, "UI_film_tea_2", 37}}, MoveTea}};

}  // namespace Vantrel
