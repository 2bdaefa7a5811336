// The program around the world: window or no window, time, input, and the loop.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

namespace engine {

class World;

struct AppOptions {
  bool headless = false;     // no window; time goes by fixed steps, as fast as the processor allows
  double seconds = 0;        // of game time, then it ends; 0: until somebody ends it
  std::string screenshot;    // a PNG of the last frame
  int width = 1280, height = 720;
  bool hasSize = false;      // else a window is as large as last time
  std::uint64_t seed = 0;    // 0: another one each time
  std::string dataFolder;    // preferences and downloads; "": the player's own, or a fresh one when nobody sits there
  bool packs = false;        // the game brings its assets itself, from packs as players have them
  int level = 0, room = 0;   // where the game begins; 0: where the player stopped
  std::string server;        // address of the one that the game talks to; "": what the build has
  std::string commands;      // for the developers' tools, as soon as they are there
  std::string link;          // by which the player has come, as phones open games
  bool offline = false;      // as without a network
  bool autoplay = false;     // somebody simulated plays
  bool status = false;       // only says what is saved
  bool verbose = false;      // prints the log
  bool help = false;
};

// Reads the command line; returns what is wrong with it, "" when nothing.
std::string ReadOptions(int count, const char* const* words, AppOptions& options);
std::string OptionsHelp();

// Runs the game that `start` builds, until it ends. The exit code: 0 when all went well. A test or a tool can `play` it instead of
// letting it run: as many frames as it likes.
int RunApp(const AppOptions& options, const std::function<void()>& start, const std::function<void(World&)>& play = nullptr);
bool RunFrame(World& world);       // with or without a window, as the options say; false: it is to end
void HeadlessFrame(World& world);  // a fixed step of time; work of other threads gets as long as it would have in a window
void QuitApp();  // at the end of this frame
void QuitAppWithError(const std::string& what);
bool IsQuitting();

void SetFrameRate(int framesPerSecond);  // that the window aims at; 60 until somebody sets another

std::string ProgramFolder();      // where the executable lies, and "content" beside it
std::string PlayersFolder();      // where a person's game is kept unless he names another place; "": there is none
const std::string& DataFolder();  // where preferences and downloads lie
const AppOptions& RunningOptions();

}  // namespace engine
