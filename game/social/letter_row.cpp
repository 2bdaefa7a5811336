#include "game/social/mailbox_rows.h"

namespace Vantrel {

void LetterRow::OnBindData(const std::string&) {}

}  // namespace Vantrel
