// What the system tells the window: taps, keys and typed text as TheInput(), the rest as calls of the world.
#pragma once

namespace engine {

void ReadWindowEvents();  // once a frame
void WaitWhileHidden();   // minimised or in the background: no frames until it is back, or closed
void ConnectTyping();     // input fields get the clipboard and the on-screen keyboard

}  // namespace engine
