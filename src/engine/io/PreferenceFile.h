#pragma once
// PreferenceFile is where the Preferences lie: one SQLite file, and all that can go wrong with it. Nothing here throws.

#include <map>
#include <memory>
#include <set>
#include <string>

struct sqlite3;
struct sqlite3_stmt;

namespace engine {

class PreferenceFile {
 public:
  using Values = std::map<std::string, std::string, std::less<>>;
  using Keys = std::set<std::string, std::less<>>;

  explicit PreferenceFile(std::string file);
  ~PreferenceFile();
  PreferenceFile(const PreferenceFile&) = delete;

  bool Claim();  // its folder, for as long as this object lives; false when another program keeps it
  // Beside the program's preferences, for a copy of what matters most; empty while they are in memory.
  static std::string CopyFile();
  static void RemoveCopies();  // that one and what was set aside, for whoever deletes his data
  Values Read();
  bool Write(const Values& values, const Keys& changed);  // all of the changes or none
  bool WaitForDisk();

 private:
  struct Close {
    void operator()(sqlite3* connection) const;
    void operator()(sqlite3_stmt* statement) const;
  };
  using Statement = std::unique_ptr<sqlite3_stmt, Close>;

  void Connect(const std::string& name, int flags);
  void ConnectToWrite();
  void ConnectToRead();
  void Disconnect();
  void ReadRows(Values& values);
  void WriteRows(const Values& values, const Keys& changed);
  bool SetAside(const char* damage);

  void Run(const char* sql);
  Statement Prepare(const char* sql);
  [[noreturn]] void Fail() const;

  const std::string file_;
  int folder_ = -1;  // holds the lock
  std::unique_ptr<sqlite3, Close> connection_;
  bool isNew_ = false;     // the file was set aside, so the next one has none of the values
  bool isUnread_ = false;  // there is a file that couldn't be read; writing would replace what it holds
};

}  // namespace engine
