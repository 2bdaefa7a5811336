// A disk that is full, or loses its power, from one call of the system on. For one source file of a test: it takes the place of
// write, fsync and rename.
//
//   TestDisk::FailEverywhere(folder, [&] { fill the folder; }, [&] { return save and say whether it's safe; },
//                            [&](bool safe) { what a new start must find });
#pragma once

#include <fcntl.h>
#include <gtest/gtest.h>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <cerrno>
#include <filesystem>
#include <functional>
#include <map>
#include <mutex>
#include <set>
#include <string>

#include "engine/base/files.h"

class TestDisk {
 public:
  static void FailEverywhere(const std::string& folder, const std::function<void()>& prepare, const std::function<bool()>& save,
                             const std::function<void(bool safe)>& check) {
    std::set<std::pair<Contents, bool>> checked;  // many calls leave the same behind
    for (bool powerGoes : {false, true}) {
      for (int call = 0, failed = true; failed; ++call) {
        prepare();
        TestDisk disk(folder, powerGoes, call);
        const bool safe = save();
        {
          std::lock_guard lock(disk.lock_);  // another thread may still be writing
          failed = disk.failed_;
          if (!failed || !powerGoes) disk.last_ = disk.Now();  // the power goes as soon as somebody has been told that all is safe
          disk.works_ = true;
        }
        for (Left left : {Left::All, Left::Names, Left::Nothing}) {
          if (!powerGoes && left != Left::All) break;
          const Contents contents = disk.After(left);
          if (!checked.emplace(contents, safe).second) continue;
          SCOPED_TRACE(engine::Cat(powerGoes ? "no power" : "no space", " from call ", call, " on; left: ", static_cast<int>(left)));
          disk.Fill(contents);
          check(safe);
          if (testing::Test::HasFailure()) return;
        }
      }
    }
  }

  ssize_t Write(int file, const void* bytes, std::size_t size) {
    std::lock_guard lock(lock_);
    const std::string path = PathOf(file);
    struct stat facts;
    if (works_ || !IsInside(path) || fstat(file, &facts)) return syscall(SYS_write, file, bytes, size);
    if (facts.st_size == 0) secured_.erase(facts.st_ino);
    const bool isFirst = !failed_;
    if (!Fails()) return syscall(SYS_write, file, bytes, size);
    if (!powerGoes_ && isFirst && size > 1) return syscall(SYS_write, file, bytes, size / 2);  // as much as there was room for
    return errno = powerGoes_ ? EIO : ENOSPC, -1;
  }
  int Flush(int file) {
    std::lock_guard lock(lock_);
    const std::string path = PathOf(file);
    if (works_ || !IsInside(path)) return static_cast<int>(syscall(SYS_fsync, file));
    if (powerGoes_ && Fails()) return errno = EIO, -1;
    Secure(path);
    return 0;
  }
  int Rename(const char* from, const char* to) {
    std::lock_guard lock(lock_);
    if (!works_ && IsInside(from) && powerGoes_ && Fails()) return errno = EIO, -1;
    return renameat(AT_FDCWD, from, AT_FDCWD, to);
  }

  static inline TestDisk* current = nullptr;

 private:
  enum class Left { All, Names, Nothing };               // of what no fsync has secured
  using Contents = std::map<std::string, std::string>;  // by path
  struct File {
    ino_t number;
    std::string bytes;
  };
  using Files = std::map<std::string, File>;

  TestDisk(std::string folder, bool powerGoes, int call) : folder_(std::move(folder)), powerGoes_(powerGoes), left_(call) {
    for (const auto& [path, file] : Now()) names_[path] = file.number, secured_[file.number] = file.bytes;
    current = this;
  }
  ~TestDisk() { current = nullptr; }

  bool Fails() {
    if (left_-- > 0) return false;
    if (!std::exchange(failed_, true)) last_ = Now();
    return true;
  }
  bool IsInside(const std::string& path) const { return path.starts_with(folder_); }
  static std::string PathOf(int file) {
    std::error_code none;
    return std::filesystem::read_symlink(engine::Cat("/proc/self/fd/", file), none).string();
  }
  Files Now() const {
    Files files;
    const engine::Folder folder(folder_);
    for (const engine::FileEntry& entry : folder.List()) {
      struct stat facts;
      if (!entry.folder && stat(folder.PathOf(entry.name).c_str(), &facts) == 0)
        files[folder.PathOf(entry.name)] = {facts.st_ino, folder.Read(entry.name).value_or("")};
    }
    return files;
  }
  void Secure(const std::string& path) {
    const Files now = Now();
    if (auto file = now.find(path); file != now.end()) {
      secured_[file->second.number] = file->second.bytes;
      return;
    }
    auto isIn = [&](const std::string& name) { return name.substr(0, name.rfind('/')) == path; };
    std::erase_if(names_, [&](const auto& entry) { return isIn(entry.first); });
    for (const auto& [name, file] : now)
      if (isIn(name)) names_[name] = file.number;
  }
  Contents After(Left left) {
    Contents files;
    if (left == Left::Nothing)
      for (const auto& [path, number] : names_) files[path] = secured_[number];
    else
      for (const auto& [path, file] : last_) files[path] = left == Left::All ? file.bytes : secured_[file.number];
    return files;
  }
  void Fill(const Contents& files) const {
    const engine::Folder folder(folder_);
    folder.Empty();
    for (const auto& [path, bytes] : files) folder.Append(path.substr(folder_.size() + 1), bytes);
  }

  const std::string folder_;
  const bool powerGoes_;
  int left_;  // calls that still work
  bool works_ = false, failed_ = false;
  std::recursive_mutex lock_;
  Files last_;                            // when the power went
  std::map<std::string, ino_t> names_;    // as the last fsync of their folder has secured them
  std::map<ino_t, std::string> secured_;  // bytes by the file's number
};

extern "C" {
ssize_t write(int file, const void* bytes, size_t size) {
  return TestDisk::current ? TestDisk::current->Write(file, bytes, size) : syscall(SYS_write, file, bytes, size);
}
int fsync(int file) { return TestDisk::current ? TestDisk::current->Flush(file) : static_cast<int>(syscall(SYS_fsync, file)); }
int rename(const char* from, const char* to) noexcept {
  return TestDisk::current ? TestDisk::current->Rename(from, to) : renameat(AT_FDCWD, from, AT_FDCWD, to);
}
}
