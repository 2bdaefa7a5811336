// gallery: every window and template as a picture, and small on sheets. New ones appear by themselves.
//
//   gallery --out /tmp/look                                   all, at 1280x720 in English
//   gallery --out /tmp/look --size 1024x768 --language th HotelUI/Notice HotelUI/Setting
//
// Those that need something to show have a sample beside this file. It fails when one of them logs an error, a
// text doesn't fit, or a thumb is too wide for a button.
#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <span>

#include "engine/animation/effect.h"
#include "engine/base/assets.h"
#include "engine/base/log.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/canvas.h"
#include "engine/graphics/device.h"
#include "engine/graphics/renderer.h"
#include "engine/platform/app.h"
#include "engine/platform/preferences.h"
#include "engine/scene/component_class.h"
#include "engine/scene/template.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/layout.h"
#include "engine/ui/pointer.h"
#include "engine/ui/scroll_view.h"
#include "game/config/hotel_config_manager.h"
#include "game/lobby/main_ui.h"
#include "game/sdk/storage/storage_manager.h"
#include "game/text/language_model.h"
#include "game/text/locale_config_manager.h"
#include "game/text/localization_manager.h"
#include "game/ui/windows/system_windows.h"
#include "game/ui/windows/ui_manager.h"
#include "game/ui/windows/ui_root.h"
#include "tools/gallery/sample.h"

using namespace Vantrel;
namespace fs = std::filesystem;

struct Wishes {
  fs::path out = "gallery";
  std::string language = "en";
  int width = 1280, height = 720;
  std::vector<std::string> names;  // of templates, below UI/; none: all
};

constexpr double kShownFor = 1.5, kPartShownFor = 0.4;  // seconds: a window is open by then, an effect isn't over yet
constexpr int kSmaller = 4, kColumns = 5, kRows = 8;               // on the sheet

static std::vector<std::string> AllNames(const fs::path& ui) {
  std::vector<std::string> names;
  for (const auto& entry : fs::recursive_directory_iterator(ui))
    if (entry.path().extension() == ".layout")
      names.push_back(entry.path().lexically_relative(ui).replace_extension().generic_string());
  std::sort(names.begin(), names.end());
  return names;
}

static const ComponentClass* WindowClassFor(const std::string& name) {  // assets have lower-case names
  std::string wanted = Lower(WindowClassOf(name));
  for (std::string_view known : ComponentClassNames())
    if (Lower(known) == wanted)
      for (const Type* type = FindComponentClass(known)->type; type; type = type->base)
        if (type == &TypeOf<UIWindow>()) return FindComponentClass(known);
  return nullptr;
}

// One that doesn't fill the screen shows large, in its middle.
static void ShowPart(const std::string& name) {
  Ref<Node> part = MakeFromTemplate("UI/" + name, UIRoot::Instance().mRoot);
  if (!part) return;
  part->SetActive(true);
  for (const Ref<Effect>& effect : part->GetAllBelow<Effect>()) effect->Play();
  if (part->anchorMin != part->anchorMax) return;
  Vec2 room = part->Parent()->Size() * 0.5f, size = part->Size();
  part->anchorMin = part->anchorMax = {0.5f, 0.5f};
  part->position = {};
  if (size.x > 0 && size.y > 0) part->scale = Vec3{1, 1, 1} * std::clamp(std::min(room.x / size.x, room.y / size.y), 1.0f, 4.0f);
}

static double Show(const std::string& name, const std::function<void()>& sample) {
  if (sample) return sample(), kShownFor;
  const ComponentClass* known = WindowClassFor(name);
  if (!known) return ShowPart(name), kPartShownFor;
  std::string path = name.substr(0, name.rfind('/') + 1) + std::string(known->name.substr(0, known->name.rfind("Controller")));
  UIManager::Instance().OpenWindow(WindowClassOf(name) == known->name ? name : path, UIWindowType::PopupTip);
  return kShownFor;
}

static void Prepare(const std::string& language) {
  static const Answers windows = ServeWindows();
  ThePreferences().DeleteAll();  // in memory only: each window has a new player
  StorageManager::Instance().Init();
  Config::HotelConfigManager::Instance().InitGameConfigs();
  Config::HotelConfigManager::Instance().InitWorldConfigs();
  LocaleConfigManager::Instance().LoadBakLocale();
  LocaleConfigManager::Instance().InitConfigs();
  LocalizationManager::Instance().SetCurrentLocale(language);
  if (LocalizationManager::Instance().GetCurrentLocale() != language) LogError("there is no language ", language);
  LanguageModel::Instance().SetLocale(language);
  Ref<Node> behind = Node::Create("Behind", UIRoot::Instance().MapRoot);
  behind->Add<Image>()->picture = Picture::Named("title_1_sky_sea");
  behind->size = {1820, 1024};
}

constexpr float kCaption = 64;  // units high
static void AddCaption(const std::string& name) {
  Ref<Node> caption = Node::Create("Caption", UIRoot::Instance().mRoot->Parent());
  caption->Add<Canvas>()->sortingOrder = 1 << 20;
  caption->anchorMin = {0, 0};
  caption->anchorMax = {1, 0};
  caption->size = {0, kCaption};
  caption->position = {0, kCaption / 2};
  caption->Add<Image>()->colour = {0.2f, 0.12f, 0.3f, 1};
  Ref<Label> label = caption->Add<Label>();
  label->colour = {1, 1, 1, 1};
  label->size = 52;
  label->SetText(name);
}

// Tells errors with the name of what was shown; gives how many there were.
static int WithErrorsOf(const std::string& name, const std::function<void()>& show) {
  int errors = 0;
  LogSink before = SetLogSink([&](Severity severity, const std::string& line) {
    if (severity != Severity::Error) return;
    std::fprintf(stderr, "%s: %s\n", name.c_str(), line.c_str());
    ++errors;
  });
  show();
  SetLogSink(before);
  return errors;
}

// A text may wrap and shrink; what then still doesn't fit its node is a mistake of the layout or the translation.
static void TellCutTexts() {
  for (const Ref<Label>& label : UIRoot::Instance().mRoot->GetAllBelow<Label>()) {
    if (!label->Running() || label->Shown().empty()) continue;
    Vec2 room = label->node->Size();
    const TextLayout& text = label->Layout();
    float height = text.size.y - text.lineHeight + text.em;
    bool fits = (room.x <= 0 || text.size.x <= room.x * 1.02f) && (room.y <= 0 || height <= room.y * 1.02f);
    if (!fits)
      LogError(label->node->Path(), ": \"", label->Shown(), "\" needs ", text.size.x, " x ", height, " units and has ", room.x,
               " x ", room.y);
  }
}

// What can be tapped is tapped as far as half a thumb from its middle, whatever lies beside it.
static void TellSmallTapAreas() {
  const float reach = 30.5f / UIRoot::Instance().GetCanvasScale();
  for (const Ref<Button>& button : UIRoot::Instance().mRoot->GetAllBelow<Button>()) {
    if (!button->Running()) continue;
    Vec2 middle = WorldToScreen(button->node->ToWorld(button->node->Rectangle().centre()));
    auto isTapped = [&](Vec2 beside) {
      std::vector<Ref<Node>> hits = CastRay(middle + beside * reach);
      return !hits.empty() && hits[0]->IsBelow(button->node.get());
    };
    const Vec2 screen = ScreenSize();
    const bool isOnScreen = middle.x >= 0 && middle.y >= 0 && middle.x <= screen.x && middle.y <= screen.y;
    const bool mayHide = button->node->GetAbove<ScrollView>() || button->node->GetAbove<MainUIController>();  // under windows
    if (!isOnScreen && !mayHide) LogError(button->node->Path(), " lies beyond the screen");
    if (!isTapped({})) continue;  // under another window
    for (Vec2 side : {Vec2{-1, 0}, {1, 0}, {0, -1}, {0, 1}})
      if (!isTapped(side))
        LogError(button->node->Path(), ": less than a thumb's width can be tapped, towards ", side.x, ", ", side.y);
  }
}

static void TellRibbonsThatTouchTheCross() {
  std::vector<Ref<Node>> ribbons, crosses;
  for (const Ref<Image>& image : UIRoot::Instance().mRoot->GetAllBelow<Image>()) {
    if (!image->Running() || !image->picture) continue;
    if (image->picture->name.starts_with("ribbon_")) ribbons.push_back(image->node);
    if (image->picture->name == "btn_close") crosses.push_back(image->node);
  }
  auto corner = [](const Ref<Node>& node, Vec2 Box::* which) { return Vec2(node->ToWorld(node->Rectangle().*which)); };
  for (const Ref<Node>& ribbon : ribbons)
    for (const Ref<Node>& cross : crosses) {
      const Vec2 from = corner(ribbon, &Box::min), to = corner(ribbon, &Box::max);
      const Vec2 left = corner(cross, &Box::min), right = corner(cross, &Box::max);
      if (to.x > left.x && from.x < right.x && to.y > left.y && from.y < right.y)
        LogError(ribbon->Path(), " touches ", cross->Path());
    }
}

// One that C++ asks for and that nearly is there. Others may be missing: not every look of a facility has all parts.
static void TellMisspeltChild(const Node& parent, std::string_view name, const std::source_location& caller) {
  std::vector<std::string_view> names;
  for (const Ref<Node>& child : parent.Children())
    if (child) names.push_back(child->name);
  std::string_view meant = Closest(name, names), file = caller.file_name();
  if (meant.empty() || EditDistance(name, meant) > 2) return;
  file.remove_prefix(std::min(file.find_first_not_of("./"), file.size()));
  LogError(file, ":", caller.line(), ": ", parent.Path(), " has no ", name, "; did you mean ", meant, "?");
}

static void Save(const Pixels& pixels, const fs::path& file) {
  fs::create_directories(file.parent_path());
  std::string png = WritePng(pixels);
  std::ofstream(file, std::ios::binary).write(png.data(), static_cast<std::streamsize>(png.size()));
}

// Saves its picture and gives a small one with its name, for the sheet.
static Pixels PictureOf(const std::string& name, const std::function<void()>& sample, const Wishes& wishes) {
  World world;
  world.input = DispatchPointers;
  world.layout = LayOutAll;
  Prepare(wishes.language);
  double seconds = Show(name, sample);
  for (double t = 0; t < seconds; t += 1 / 30.0) world.Frame(1 / 30.0);
  DrawWorld();
  TellCutTexts();
  TellSmallTapAreas();
  TellRibbonsThatTouchTheCross();
  Pixels screen = ReadScreen();
  Save(screen, wishes.out / (name + ".png"));
  Pixels small = Shrunk(screen, kSmaller);
  AddCaption(name);
  world.Frame(0);
  DrawWorld();
  Pixels captioned = Shrunk(ReadScreen(), kSmaller);  // of which only the lowest rows are wanted, below the picture
  int rows = static_cast<int>(kCaption / UIRoot::Instance().mRoot->Size().y * static_cast<float>(small.height));
  small.rgba.insert(small.rgba.end(), captioned.rgba.end() - std::ptrdiff_t{4} * rows * small.width, captioned.rgba.end());
  small.height += rows;
  return small;
}

// With each of its samples, or as it is when it has none.
static void ShowAll(const std::string& name, const Wishes& wishes, std::vector<Pixels>& all) {
  bool sampled = false;
  for (const Sample& sample : Samples())
    if (Lower(sample.name.substr(0, sample.name.find(' '))) == Lower(name)) {
      all.push_back(PictureOf(sample.name, sample.show, wishes));
      sampled = true;
    }
  if (!sampled) all.push_back(PictureOf(name, nullptr, wishes));
}

static Pixels SheetOf(std::span<const Pixels> pictures) {
  int w = pictures[0].width, h = pictures[0].height, rows = (static_cast<int>(pictures.size()) + kColumns - 1) / kColumns;
  Pixels sheet{kColumns * w, rows * h, {}};
  sheet.rgba.assign(static_cast<std::size_t>(sheet.width) * sheet.height * 4, 255);
  for (int p = 0; p < static_cast<int>(pictures.size()); ++p)
    for (int y = 0; y < h; ++y)
      std::copy_n(pictures[p].rgba.begin() + std::ptrdiff_t{4} * y * w, 4 * w,
                  sheet.rgba.begin() + std::ptrdiff_t{4} * ((p / kColumns * h + y) * sheet.width + p % kColumns * w));
  return sheet;
}

int main(int count, char** words) {
  onMissedChild = TellMisspeltChild;
  Wishes wishes;
  for (int i = 1; i < count; ++i) {
    std::string word = words[i];
    bool last = i + 1 == count;
    if (word == "--out" && !last) wishes.out = words[++i];
    else if (word == "--language" && !last) wishes.language = words[++i];
    else if (word == "--size" && !last && std::sscanf(words[++i], "%dx%d", &wishes.width, &wishes.height) == 2) continue;
    else if (word.starts_with("-"))
      return std::fprintf(stderr, "gallery [--out FOLDER] [--size WxH] [--language CODE] [TEMPLATE ...]\n"), 2;
    else wishes.names.push_back(word);
  }
  wishes.out = fs::absolute(wishes.out);
  fs::current_path(fs::canonical(ProgramFolder() + "/authored").parent_path());  // samples show what people write in content/
  AddAssetSource(AssetFolder(ProgramFolder() + "/content"));
  if (wishes.names.empty()) wishes.names = AllNames(ProgramFolder() + "/content/ui");
  SetScreenSize(wishes.width, wishes.height);
  std::vector<Pixels> all;
  int errors = 0;
  for (const std::string& name : wishes.names) errors += WithErrorsOf(name, [&] { ShowAll(name, wishes, all); });
  constexpr std::size_t kOnSheet = kColumns * kRows;
  for (std::size_t first = 0; first < all.size(); first += kOnSheet) {
    std::span<const Pixels> these = std::span(all).subspan(first, std::min(kOnSheet, all.size() - first));
    Save(SheetOf(these), wishes.out / (first ? Cat("sheet", first / kOnSheet + 1, ".png") : "sheet.png"));
  }
  std::printf("%zu picture%s in %s\n", all.size(), all.size() == 1 ? "" : "s", wishes.out.c_str());
  return errors > 0;
}
