#include "engine/platform/app.h"

#include <SDL2/SDL.h>

#include <algorithm>
#include <charconv>
#include <chrono>
#include <cstdio>
#include <filesystem>
#include <fstream>

#include "engine/audio/sound.h"
#include "engine/base/assets.h"
#include "engine/base/clock.h"
#include "engine/base/input.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/device.h"
#include "engine/graphics/image_file.h"
#include "engine/graphics/renderer.h"
#include "engine/platform/preferences.h"
#include "engine/scene/world.h"
#include "engine/ui/layout.h"
#include "engine/ui/pointer.h"

namespace engine {
namespace {

constexpr double kStep = 1 / 60.0;
constexpr double kLongestStep = 0.1;  // after a hitch the game goes on slowly instead of jumping

AppOptions g_options;
std::string g_dataFolder;
bool g_quit = false;

template <class T>
bool ReadNumber(std::string_view text, T& number) {
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  return error == std::errc() && end == text.data() + text.size() && !text.empty();
}

// ---- input

Vec2 ToPixels(float x, float y) {  // SDL counts in window points from the upper left corner
  int width = 1, height = 1;
  SDL_GetWindowSize(DeviceWindow(), &width, &height);
  Vec2 screen = ScreenSize();
  return {x / static_cast<float>(width) * screen.x, (1 - y / static_cast<float>(height)) * screen.y};
}

void SetTouch(int id, Touch::Phase phase, Vec2 position) {
  Input& input = TheInput();
  auto known = std::find_if(input.touches.begin(), input.touches.end(), [&](const Touch& t) { return t.id == id; });
  if (phase == Touch::Phase::Down) {
    if (known == input.touches.end()) input.touches.push_back({id, phase, position, {}});
    return;
  }
  if (known == input.touches.end()) return;
  known->delta += position - known->position;
  known->position = position;
  if (known->phase != Touch::Phase::Down || phase == Touch::Phase::Cancelled) known->phase = phase;
  else if (phase == Touch::Phase::Up) known->phase = Touch::Phase::Up;
}

void AddKey(SDL_Keysym key) {
  bool control = key.mod & KMOD_CTRL;
  struct Binding {
    SDL_Keycode code;
    bool control;
    Key key;
  };
  static constexpr Binding kBindings[] = {
      {SDLK_ESCAPE, false, Key::Back},     {SDLK_AC_BACK, false, Key::Back}, {SDLK_RETURN, false, Key::Enter},
      {SDLK_BACKSPACE, false, Key::Backspace}, {SDLK_DELETE, false, Key::Delete}, {SDLK_LEFT, false, Key::Left},
      {SDLK_RIGHT, false, Key::Right},     {SDLK_HOME, false, Key::Home},    {SDLK_END, false, Key::End},
      {SDLK_TAB, false, Key::Tab},         {SDLK_a, true, Key::SelectAll},   {SDLK_c, true, Key::Copy},
      {SDLK_x, true, Key::Cut},            {SDLK_v, true, Key::Paste}};
  for (const Binding& b : kBindings)
    if (b.code == key.sym && b.control == control) TheInput().keys.push_back(b.key);
}

void Pause() {
  World::Get().Pause(true);
  ThePreferences().Flush();  // the system may end us without another word
}

void ReadEvents() {
  Input& input = TheInput();
  std::erase_if(input.touches, [](const Touch& t) { return t.phase >= Touch::Phase::Up; });
  for (Touch& t : input.touches) t.phase = Touch::Phase::Still, t.delta = {};
  input.keys.clear();
  input.typed.clear();
  input.wheel = {};
  World& world = World::Get();
  SDL_Event e;
  while (SDL_PollEvent(&e)) {
    switch (e.type) {
      case SDL_QUIT: QuitApp(); break;
      case SDL_WINDOWEVENT:
        if (e.window.event == SDL_WINDOWEVENT_SIZE_CHANGED) {
          int width, height;
          SDL_GL_GetDrawableSize(DeviceWindow(), &width, &height);
          SetScreenSize(width, height);
        }
        if (e.window.event == SDL_WINDOWEVENT_FOCUS_GAINED) world.Focus(true);
        if (e.window.event == SDL_WINDOWEVENT_FOCUS_LOST) world.Focus(false);
        if (e.window.event == SDL_WINDOWEVENT_MINIMIZED) Pause();
        if (e.window.event == SDL_WINDOWEVENT_RESTORED) world.Pause(false);
        break;
      case SDL_APP_WILLENTERBACKGROUND: Pause(); break;
      case SDL_APP_DIDENTERFOREGROUND: world.Pause(false); break;
      case SDL_APP_LOWMEMORY: world.LowMemory(); break;
      case SDL_MOUSEBUTTONDOWN:
      case SDL_MOUSEBUTTONUP:
        if (e.button.button == SDL_BUTTON_LEFT && e.button.which != SDL_TOUCH_MOUSEID)
          SetTouch(0, e.type == SDL_MOUSEBUTTONDOWN ? Touch::Phase::Down : Touch::Phase::Up, ToPixels(static_cast<float>(e.button.x), static_cast<float>(e.button.y)));
        break;
      case SDL_MOUSEMOTION:
        input.mouse = ToPixels(static_cast<float>(e.motion.x), static_cast<float>(e.motion.y));
        if (e.motion.which != SDL_TOUCH_MOUSEID) SetTouch(0, Touch::Phase::Move, input.mouse);
        break;
      case SDL_MOUSEWHEEL: input.wheel += Vec2{e.wheel.preciseX, e.wheel.preciseY}; break;
      case SDL_FINGERDOWN:
      case SDL_FINGERMOTION:
      case SDL_FINGERUP: {
        Vec2 screen = ScreenSize();
        Touch::Phase phase = e.type == SDL_FINGERDOWN ? Touch::Phase::Down : e.type == SDL_FINGERUP ? Touch::Phase::Up : Touch::Phase::Move;
        SetTouch(static_cast<int>(e.tfinger.fingerId) + 1, phase, {e.tfinger.x * screen.x, (1 - e.tfinger.y) * screen.y});
        break;
      }
      case SDL_KEYDOWN: AddKey(e.key.keysym); break;
      case SDL_TEXTINPUT: input.typed += e.text.text; break;
      default: break;
    }
  }
}

// ---- the player's data

// A headless run begins with nothing and leaves nothing, unless it is told where to keep it.
struct RunData {
  RunData() {
    char fresh[] = "/tmp/vantrel-XXXXXX";
    char* own = nullptr;
    if (!g_options.dataFolder.empty()) g_dataFolder = g_options.dataFolder;
    else if (temporary) g_dataFolder = mkdtemp(fresh) ? fresh : "";
    else g_dataFolder = (own = SDL_GetPrefPath("", "Vantrel")) ? own : "";
    SDL_free(own);
    if (g_dataFolder.empty()) throw std::runtime_error("there is no place for the player's data; name one with --data");
    ThePreferences().Open(g_dataFolder, "preferences.json");
  }
  ~RunData() {
    ThePreferences().Flush();
    std::error_code error;
    if (temporary) std::filesystem::remove_all(g_dataFolder, error);
  }
  const bool temporary = g_options.headless && g_options.dataFolder.empty();
};

// ---- the loop

void RunInWindow(World& world) {
  world.draw = DrawWorld;
  auto last = std::chrono::steady_clock::now();
  double played = 0;
  while (!g_quit && (g_options.seconds <= 0 || played < g_options.seconds)) {
    auto now = std::chrono::steady_clock::now();
    double step = std::min(kLongestStep, std::chrono::duration<double>(now - last).count());
    last = now;
    played += step;
    ReadEvents();
    world.Frame(step);
    Present();
  }
}

void RunHeadless(World& world) {
  Time().SetUtc(Time().UtcMillis());  // from here on the clock of the run is the only one
  std::int64_t frames = g_options.seconds > 0 ? std::max<std::int64_t>(1, std::llround(g_options.seconds / kStep)) : INT64_MAX;
  for (std::int64_t f = 0; f < frames && !g_quit; ++f) {
    if (f == frames - 1 && !g_options.screenshot.empty()) world.draw = DrawWorld;  // nothing is drawn that nobody sees
    world.Frame(kStep);
  }
}

void SaveScreenshot() {
  std::string png = WritePng(ReadScreen());
  std::ofstream file(g_options.screenshot, std::ios::binary);
  if (!file.write(png.data(), static_cast<std::streamsize>(png.size()))) throw std::runtime_error(Cat("can't write ", g_options.screenshot));
}

}  // namespace

const char* const kOptionsHelp =
    "  --headless          no window; time goes by fixed steps, as fast as the processor allows\n"
    "  --seconds S         end after S seconds of game time\n"
    "  --screenshot FILE   write the last frame as a PNG picture\n"
    "  --size WxH          size of the window or picture, such as 1920x1080\n"
    "  --seed N            the same number plays the same game\n"
    "  --data FOLDER       where preferences and downloads lie\n"
    "  --help              this list\n";

std::string ReadOptions(int count, const char* const* words, AppOptions& o) {
  for (int i = 1; i < count; ++i) {
    std::string_view name = words[i];
    if (name == "--headless") {
      o.headless = true;
      continue;
    }
    if (name == "--help" || name == "-h") {
      o.help = true;
      continue;
    }
    static constexpr std::string_view kNames[] = {"--headless", "--seconds", "--screenshot", "--size", "--seed", "--data", "--help"};
    if (std::find(std::begin(kNames), std::end(kNames), name) == std::end(kNames)) {
      std::string_view near = Closest(name, kNames);
      return Cat("there is no option ", name, near.empty() ? "" : "; did you mean ", near, "?");
    }
    if (i + 1 == count) return Cat(name, " needs a value");
    std::string_view value = words[++i];
    if (name == "--seconds" && (!ReadNumber(value, o.seconds) || o.seconds <= 0 || !std::isfinite(o.seconds)))
      return Cat("--seconds takes a number above 0, not ", value);
    if (name == "--seed" && !ReadNumber(value, o.seed)) return Cat("--seed takes a whole number, not ", value);
    if (name == "--screenshot") o.screenshot = value;
    if (name == "--data") o.dataFolder = value;
    if (name == "--size") {
      std::size_t x = value.find('x');
      if (x == value.npos || !ReadNumber(value.substr(0, x), o.width) || !ReadNumber(value.substr(x + 1), o.height) || o.width < 64 ||
          o.height < 64 || o.width > 8192 || o.height > 8192)
        return Cat("--size takes a width and height between 64 and 8192, such as 1920x1080, not ", value);
    }
  }
  if (o.headless && o.seconds <= 0 && !o.screenshot.empty()) o.seconds = 5;
  return {};
}

std::string ProgramFolder() {
  std::error_code error;
  return std::filesystem::read_symlink("/proc/self/exe", error).parent_path().string();
}

const AppOptions& RunningOptions() { return g_options; }
void QuitApp() { g_quit = true; }

const std::string& DataFolder() { return g_dataFolder; }

int RunApp(const AppOptions& options, const std::function<void()>& start) {
  g_options = options;
  g_quit = false;
  try {
    RunData data;
    if (options.headless) SetScreenSize(options.width, options.height);
    else OpenDevice({options.width, options.height, true, "Vantrel"});
    Chance() = Random(options.seed ? options.seed : static_cast<std::uint64_t>(Time().UtcMillis()));
    AddAssetSource(AssetFolder(ProgramFolder() + "/content"));
    World world;
    world.input = DispatchPointers;
    world.layout = LayOutAll;
    if (!options.headless) UseSoundCard();
    start();
    options.headless ? RunHeadless(world) : RunInWindow(world);
    if (!options.screenshot.empty()) SaveScreenshot();
    world.Quit();
  } catch (const std::exception& e) {
    std::fprintf(stderr, "Vantrel can't go on: %s\n", e.what());
    return 1;
  }
  CloseDevice();
  return 0;
}

}  // namespace engine
