// The files of one folder on the device: the player's data, the downloads, the pictures of others.
//
//   Folder downloads(data + "/DownLoad/android");
//   if (!downloads.Write("ui/hotel.ab", bytes)) ...     // errno tells why: ENOSPC when the disk is full
//
// Names are relative, with "/". One that would lead out of the folder ("../x") is refused: names come from servers and tables.
// Folders on the way to a file are made as they are needed.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

struct FileEntry {
  std::string name;  // relative to the Folder
  bool folder = false;
  std::int64_t size = 0;
  std::int64_t changed = 0;  // milliseconds since 1970, UTC
};

class Folder {
 public:
  explicit Folder(std::string path);
  const std::string& path() const { return path_; }
  std::string PathOf(std::string_view name) const;  // "" when the name would lead out

  bool Has(std::string_view name) const;           // as a file
  std::int64_t Size(std::string_view name) const;  // -1 when missing
  std::optional<std::string> Read(std::string_view name) const;

  // Whole or not at all: whatever happens, the name has its old or its new content. Not for two threads at one name.
  // With `oldAs` the old content stays under that name; for a moment, it is the only one that has any.
  bool Write(std::string_view name, std::string_view bytes, std::string_view oldAs = "") const;
  bool Append(std::string_view name, std::string_view bytes) const;
  bool Flush(std::string_view name) const;  // what was appended is on the disk: before a Move that says it is whole
  bool Move(std::string_view from, std::string_view to) const;  // replaces what is there
  bool Delete(std::string_view name) const;  // a folder with all in it; true also when there was none

  bool MakeFolder(std::string_view name) const;
  bool Empty(std::string_view name = "") const;                    // deletes all in it; the folder stays
  std::vector<FileEntry> List(std::string_view below = "") const;  // all the way down, in order of names

 private:
  std::string path_;
};

}  // namespace engine
