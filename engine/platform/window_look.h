// How the game's window looks on a desktop: as large as last time, or all of the screen (F11, Alt+Enter), with the game's icon.
#pragma once

namespace engine {

struct AppOptions;

void OpenWindow(const AppOptions& options);
void RememberWindow();  // for the next time

bool IsFullScreen();
void SetFullScreen(bool full);

}  // namespace engine
