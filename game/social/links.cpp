#include "game/social/links.h"

#include "engine/base/text.h"
#include "engine/platform/device.h"
#include "engine/scene/component_class.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "game/framework/values/text_utils.h"

namespace Vantrel {

COMPONENT(LinkImageText);

// Where the letters, digits, "_" and `more` end that begin at `at`.
static std::size_t EndOfRun(std::string_view text, std::size_t at, std::string_view more) {
  for (std::size_t next = at; at < text.size(); at = next)
    if (!StringUtils::IsWordLetter(NextLetter(text, next)) && more.find(text[at]) == more.npos) break;
  return at;
}

// https://host.host/path?query, which ends where no address goes on; `at` when none begins there.
static std::size_t EndOfLink(std::string_view text, std::size_t at) {
  const std::string_view rest = text.substr(at);
  const std::size_t scheme = rest.starts_with("https://") ? 8 : rest.starts_with("http://") ? 7 : 0;
  if (!scheme) return at;
  const std::size_t host = EndOfRun(text, at + scheme, "-");
  std::size_t end = host;
  while (end > at + scheme && end < text.size() && text[end] == '.') {
    const std::size_t next = EndOfRun(text, end + 1, "-");
    if (next == end + 1) break;
    end = next;
  }
  if (end == host) return at;
  return end < text.size() && text[end] == '/' ? EndOfRun(text, end, "-./?%&=") : end;
}

std::string WithLinks(std::string_view text) {
  constexpr char kNoSpace[] = "\u200B";  // behind it no tag begins
  constexpr std::size_t kLongest = 10'000;  // bytes: nobody reads more, and each is laid out
  std::string shown;
  for (std::size_t at = 0; at < text.size();) {
    if (at >= kLongest && (text[at] & 0xC0) != 0x80) return shown + "…";
    if (const std::size_t end = EndOfLink(text, at); end > at) {
      const std::string_view link = text.substr(at, end - at);
      shown += Cat("<a href=", link, ">", link, "</a>");
      at = end;
      continue;
    }
    shown += text[at];
    if (text[at++] == '<') shown += kNoSpace;
  }
  return shown;
}

void LinkImageText::OnPointer(PointerEvent& event) {
  const Ref<Label> label = node->Get<Label>();
  if (std::string link = label ? label->LinkAt(node->FromWorld(event.world)) : ""; !link.empty()) OpenUrl(link);
}

}  // namespace Vantrel
