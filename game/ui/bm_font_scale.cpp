#include "game/ui/bm_font_scale.h"

#include <algorithm>

#include "engine/base/text.h"
#include "engine/scene/component_class.h"

namespace Vantrel {

COMPONENT(BMFontScale);

void BMFontScale::OnFirstFrame() {
  Ref<Label> text = node->Get<Label>();
  if (!text) return;
  usualSize_ = text->size > 0 ? text->size : TextStyleNamed(text->style).size;
  text->shrinks = false;
  if (!text->text.empty()) text->SetTerm(std::string(Trim(text->text)));
}

void BMFontScale::OnFrame(float seconds) {
  Ref<Label> text = node->Get<Label>();
  if (text && leftToWatch_ > 0) ScaleBMFont(*text);
  leftToWatch_ -= seconds;
}

void BMFontScale::ScaleBMFont(Label& text) const {
  const float least = static_cast<float>(std::max(0, min_size)),
              most = std::max(least, std::min(static_cast<float>(max_size), usualSize_)), room = node->Size().y;
  auto heightAt = [&](float size) {
    text.size = size;
    return text.PreferredSize(node->Size().x).y;
  };
  float size = std::clamp(text.size > 0 ? text.size : most, least, most);
  while (size > least && heightAt(size) > room) size = std::max(least, size - 1);
  while (size < most && heightAt(std::min(most, size + 1)) <= room) size = std::min(most, size + 1);
  text.size = size;
}

}  // namespace Vantrel
