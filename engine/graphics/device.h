// The graphics card: an OpenGL ES 3 context in a window, or without any display through Mesa's offscreen driver.
#pragma once

#include <string>

#include "engine/graphics/image_file.h"

struct SDL_Window;

namespace engine {

struct DeviceOptions {
  int width = 1280, height = 720;
  bool window = false;
  std::string title;
};

// Throws std::runtime_error with what is missing. Without a call the first drawing opens one without a window.
void OpenDevice(const DeviceOptions& options);
void OpenDeviceIfClosed();
void CloseDevice();
bool DeviceIsOpen();
SDL_Window* DeviceWindow();  // nullptr without one
void FitScreenToWindow();    // after its size has changed
// A window that is larger both ways shows a picture of about so many pixels, stretched; 0: all.
void DrawFewerPixels(int width, int height);
// Present waits for every display frame, or every second, third ... Gives the seconds between two of them, which a display that
// doesn't do so undercuts.
double PaceWindow(int framesPerSecond);
bool DrawsInSoftware();  // without a graphics card

void SetScreenSize(int width, int height);  // also before the device is open: layout needs a size
void BindScreen();                          // to be drawn into
void Present();                             // shows what was drawn

Pixels ReadScreen();  // what was drawn last, before Present

}  // namespace engine
