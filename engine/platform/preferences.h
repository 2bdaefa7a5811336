// Small texts and numbers by key that stay on the device, in one file that people can read.
//
//   ThePreferences().SetInt("GDPR", 1);
//   std::string token = ThePreferences().Text("token");
//
// The changes of a frame are written together, on a thread of their own, soon after it. Whatever moment the power goes at, the
// file holds all of them or none. The one before it stays as NAME.last, and serves when a checksum finds the file damaged. A
// megabyte beside them is kept free for them, whatever else fills the disk.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>

#include "engine/base/files.h"
#include "engine/base/ordered_map.h"
#include "engine/base/worker.h"

namespace engine {

class Preferences {
 public:
  Preferences();   // in memory only, until a file is opened
  ~Preferences();  // writes what is left
  Preferences(const Preferences&) = delete;

  // OneBefore: the file was damaged, and the one before it serves. Nothing: neither can be read, and everything starts anew. The
  // damaged file is kept as NAME.damaged. Throws when there is one that the system doesn't let us read: it may be sound.
  enum class Found { Whole, OneBefore, Nothing };
  Found Open(std::string folder, std::string name);
  Found found() const { return found_; }  // by the last Open
  Found Peek(std::string folder, std::string name);  // changes nothing there: all that is set later stays in memory

  bool Has(const std::string& key) const { return values_.Has(key); }
  std::string Text(const std::string& key, std::string_view otherwise = "") const;
  int Int(const std::string& key, int otherwise = 0) const;
  float Float(const std::string& key, float otherwise = 0) const;

  void SetText(const std::string& key, std::string_view value);
  void SetInt(const std::string& key, int value);
  void SetFloat(const std::string& key, float value);
  // Stores what `seal` makes of the text. It is called on the thread that writes, so that a long text holds nobody up.
  using Seal = std::string (*)(const std::string& text);
  void SetSealed(const std::string& key, std::string text, Seal seal);
  void Delete(const std::string& key);
  void DeleteAll();

  // Texts of megabytes have a file each, NAME.key: no other save carries them along or waits for their room on the disk.
  // `make` is called once, on the thread that writes, and shares nothing with its caller. "": there is none any more.
  void SetLong(const std::string& key, std::function<std::string()> make);
  std::string Long(const std::string& key);

  // Waits until everything is on the disk: before money changes hands, and when the game may end. False: it can't be written.
  bool Flush();
  bool Written();  // false: the last time it couldn't be, and the next change tries again
  // Calls back on the main loop when all that was set so far is on the disk, or can't be written.
  void WhenWritten(std::function<void()> call);

 private:
  struct Value {
    std::shared_ptr<const std::string> text;  // long ones aren't copied for each save
    Seal seal = nullptr;
    std::string Stored() const { return seal ? seal(*text) : *text; }
  };
  using Values = OrderedMap<std::string, Value>;
  enum class State { Missing, Damaged, Whole };
  State Read(const std::string& name);
  Found ReadBest();
  void MakeReserve();
  void Changed();
  void Commit();
  void Write();

  Values values_;
  bool changed_ = false;                                    // since the last commit
  std::shared_ptr<bool> alive_ = std::make_shared<bool>();  // for the commit that waits in the hand-over
  std::optional<Folder> folder_;
  std::string name_;
  std::map<std::string, std::string> longTexts_;  // while there is no folder
  Found found_ = Found::Whole;

  std::mutex lock_;                // of what the worker shares:
  std::optional<Values> toWrite_;  // the newest state only: a slow disk skips those in between
  bool written_ = true;
  Worker worker_;  // ends before the rest goes
};
Preferences& ThePreferences();

}  // namespace engine
