// Whether the player has agreed to the privacy policy. Kept on the device and in the profile; either is enough.
#pragma once

namespace Vantrel::PrivacyModel {

bool ShouldShowPrivacy();
void TryToShowPrivacy();             // opens the consent window, unless it isn't needed
void SetPrivacyAgreed(bool agreed);

}  // namespace Vantrel::PrivacyModel
