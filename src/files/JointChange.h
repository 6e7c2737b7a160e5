// Several files and directories that change together, in whichever directories, and on several disks. What anybody
// finds later is all of the old or all of the new. The new ones are made aside, wait for the disk once, and are put in
// place by one step, which is then carried through or taken back as a whole:
//
//   JointChange change(solution);
//   writeLines(change.replace(solution + "/grid"));
//   change.remove(solution + "/msp_3");
//   return change.finish();
//
// What a program was killed over is settled by the next change of the same subject, or by `settle`, which every opening
// calls: what had not all taken its place is taken back. What has not been finished goes with this object.
#pragma once

#include <sys/types.h>

#include <string>
#include <unordered_map>
#include <vector>

class JointChange {
 public:
  // The subject is a directory that all name who change these files, and need not be there yet. One change of it goes
  // on at a time, others wait.
  explicit JointChange(const std::string& subject);
  JointChange(const JointChange&) = delete;
  JointChange& operator=(const JointChange&) = delete;
  ~JointChange();

  explicit operator bool() const { return descriptor_ >= 0; }  // else nothing can be made, and `finish` answers false

  // Where to make the file or directory that will stand at the path: the same place each time. Directories that it
  // lacks come with it. Files that are written there do not wait for the disk.
  std::string replace(const std::string& path);
  void remove(const std::string& path);  // a file or directory, if there is one
  void giveUp() { failed_ = true; }      // for who cannot make what he should: `finish` will answer false
  // False: all is as it was. So it is refused where one of them may not be replaced.
  bool finish();

  static void settle(const std::string& subject);
  static void settleAllIn(const std::string& directory);  // whose subjects stand right in it

 private:
  struct Step {
    enum Kind : char { nothing = '0', newFile = 'n', file = 'f', directory = 'd', removal = 'r' };

    std::string place, made;  // `made` stands in the room at home, unless it is a whole path
    Kind kind = nothing;
    bool removes = false;

    bool isDone(const std::string& room) const;
    bool carryOut(const std::string& room) const;
    bool takeBack(const std::string& room) const;  // what is done, or was halfway; can be repeated
    std::string getMade(const std::string& room) const;
  };

  JointChange(std::string books, int descriptor);  // goes on with those of another one
  static void settleBooks(const std::string& books);
  void close();
  bool removeRooms() const;

  Step* findStep(const std::string& path);  // null where nothing can be made
  const std::string* findRoom(const std::string& path);
  std::string identify() const;
  bool note(const std::string& words);
  bool prepare(Step& step);
  bool reachesDisk() const;

  bool moveRoom(std::string_view from, std::string_view to) const;
  void conclude();
  void takeBack(bool isResumed = false);
  bool resume();
  bool isSettled() const;

  std::string subject_, books_, home_;  // the books tell a later program what was meant; the home is their directory
  int descriptor_ = -1;                 // of the books, which are locked
  bool failed_ = false;
  std::vector<Step> steps_;
  std::unordered_map<std::string, std::size_t> numbers_;  // of the steps, by path
  std::vector<std::pair<dev_t, std::string>> rooms_;      // where things are made: one on each disk, the first at home
};
