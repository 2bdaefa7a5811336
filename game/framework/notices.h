// What the player is told, asked, or made to wait for, from anywhere in the game.
#pragma once

#include <functional>

#include "game/framework/neighbours.h"

namespace Vantrel {

void OpenCommonConfirmWindow(const NoticeUIData& data);  // the shared message or question
void ShowHint(const std::string& text);                  // flies up and is gone: the key of a text, or one as it is

// A window that keeps all taps while something runs, until its time is out.
void ShowUIWaiting(float timeout, std::function<void()> onTimeout = nullptr);
void HideUIWaiting();
bool IsUIWaiting();

}  // namespace Vantrel
