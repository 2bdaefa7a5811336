// gallery: every window and template as a picture, and all together on one sheet. New ones appear by themselves.
//
//   gallery --out /tmp/look                                   all, at 1280x720 in English
//   gallery --out /tmp/look --size 1024x768 --language th HotelUI/Notice HotelUI/Setting
#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <fstream>

#include "engine/base/assets.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/graphics/device.h"
#include "engine/graphics/renderer.h"
#include "engine/platform/app.h"
#include "engine/scene/component_class.h"
#include "engine/scene/template.h"
#include "engine/scene/world.h"
#include "engine/ui/image.h"
#include "engine/ui/layout.h"
#include "engine/ui/pointer.h"
#include "game/config/hotel_config_manager.h"
#include "game/text/locale_config_manager.h"
#include "game/text/localization_manager.h"
#include "game/ui/windows/ui_manager.h"
#include "game/ui/windows/ui_root.h"

using namespace Vantrel;
namespace fs = std::filesystem;

struct Wishes {
  fs::path out = "gallery";
  std::string language = "en";
  int width = 1280, height = 720;
  std::vector<std::string> names;  // of templates, below UI/; none: all
};

constexpr double kShownFor = 1.5;  // seconds: what opens is open by then
constexpr int kSmaller = 4, kColumns = 5;  // on the sheet

static std::vector<std::string> AllNames(const fs::path& ui) {
  std::vector<std::string> names;
  for (const auto& entry : fs::recursive_directory_iterator(ui))
    if (entry.path().extension() == ".layout") names.push_back(entry.path().lexically_relative(ui).replace_extension().generic_string());
  std::sort(names.begin(), names.end());
  return names;
}

static const ComponentClass* ClassFor(const std::string& name) {  // assets have lower-case names
  std::string wanted = Lower(WindowClassOf(name));
  for (std::string_view known : ComponentClassNames())
    if (Lower(known) == wanted) return FindComponentClass(known);
  return nullptr;
}

static void Show(const std::string& name, const std::string& language) {
  Config::HotelConfigManager::Instance().InitGameConfigs();
  LocaleConfigManager::Instance().LoadBakLocale();
  LocaleConfigManager::Instance().InitConfigs();
  LocalizationManager::Instance().SetCurrentLocale(language);
  UIRoot& root = UIRoot::Instance();
  Ref<Node> behind = Node::Create("Behind", root.MapRoot);
  behind->Add<Image>()->picture = Picture::Named("title_1_sky_sea");
  behind->size = {1820, 1024};
  if (const ComponentClass* known = ClassFor(name)) {
    std::string path = name.substr(0, name.rfind('/') + 1) + std::string(known->name.substr(0, known->name.rfind("Controller")));
    UIManager::Instance().OpenWindow(WindowClassOf(name) == known->name ? name : path, UIWindowType::PopupTip);
  } else {
    MakeFromTemplate("UI/" + name, root.mRoot);
  }
}

static Pixels PictureOf(const std::string& name, const Wishes& wishes) {
  World world;
  world.input = DispatchPointers;
  world.layout = LayOutAll;
  Show(name, wishes.language);
  for (double t = 0; t < kShownFor; t += 1 / 30.0) world.Frame(1 / 30.0);
  DrawWorld();
  return ReadScreen();
}

static Pixels SheetOf(const std::vector<Pixels>& pictures, int width, int height) {
  int w = width / kSmaller, h = height / kSmaller, rows = (static_cast<int>(pictures.size()) + kColumns - 1) / kColumns;
  Pixels sheet{kColumns * w, rows * h, {}};
  sheet.rgba.assign(static_cast<std::size_t>(sheet.width) * sheet.height * 4, 255);
  for (std::size_t p = 0; p < pictures.size(); ++p) {
    int left = static_cast<int>(p) % kColumns * w, top = static_cast<int>(p) / kColumns * h;
    for (int y = 0; y < h; ++y)
      for (int x = 0; x < w; ++x)
        for (int c = 0; c < 3; ++c) {
          int sum = 0;
          for (int i = 0; i < kSmaller * kSmaller; ++i)
            sum += pictures[p].rgba[(static_cast<std::size_t>(y * kSmaller + i / kSmaller) * width + x * kSmaller + i % kSmaller) * 4 + c];
          sheet.rgba[(static_cast<std::size_t>(top + y) * sheet.width + left + x) * 4 + c] = static_cast<std::uint8_t>(sum / (kSmaller * kSmaller));
        }
  }
  return sheet;
}

static void Save(const Pixels& pixels, const fs::path& file) {
  fs::create_directories(file.parent_path());
  std::string png = WritePng(pixels);
  std::ofstream(file, std::ios::binary).write(png.data(), static_cast<std::streamsize>(png.size()));
}

int main(int count, char** words) {
  Wishes wishes;
  for (int i = 1; i < count; ++i) {
    std::string word = words[i];
    bool last = i + 1 == count;
    if (word == "--out" && !last) wishes.out = words[++i];
    else if (word == "--language" && !last) wishes.language = words[++i];
    else if (word == "--size" && !last && std::sscanf(words[++i], "%dx%d", &wishes.width, &wishes.height) == 2) continue;
    else if (word.starts_with("-")) return std::fprintf(stderr, "gallery [--out FOLDER] [--size WxH] [--language CODE] [TEMPLATE ...]\n"), 2;
    else wishes.names.push_back(word);
  }
  AddAssetSource(AssetFolder(ProgramFolder() + "/content"));
  if (wishes.names.empty()) wishes.names = AllNames(ProgramFolder() + "/content/ui");
  SetScreenSize(wishes.width, wishes.height);
  std::vector<Pixels> pictures;
  for (const std::string& name : wishes.names) {
    pictures.push_back(PictureOf(name, wishes));
    Save(pictures.back(), wishes.out / (name + ".png"));
  }
  Save(SheetOf(pictures, wishes.width, wishes.height), wishes.out / "sheet.png");
  std::printf("%zu pictures in %s\n", pictures.size(), wishes.out.c_str());
}
