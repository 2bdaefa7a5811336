// The look of the game's window on a desktop: size, full-screen mode and icon. The next run opens the window as this one left
// it.
#pragma once

namespace engine {

struct AppOptions;

void OpenWindow(const AppOptions& options);
void RememberWindow();  // for the next run: its size, and whether it is maximised or full-screen

bool IsFullScreen();
void SetFullScreen(bool isFullScreen);

}  // namespace engine
