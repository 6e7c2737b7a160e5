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
//
// The books of a change may come from anybody who can write beside its subject. So they only lead to what lies there,
// or to a directory where a room of this change stands. All else is passed over; what was taken away for it is left
// visible.
#pragma once

#include <sys/types.h>

#include <optional>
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

    std::string place, made;  // `made` stands in the room at home, unless it is a whole path, beside the place
    Kind kind = nothing;
    bool removes = false;

    bool isDone(const std::string& room) const;
    bool carryOut(const std::string& room) const;
    bool takeBack(const std::string& room) const;  // what is done, or was halfway; can be repeated
    bool keepsOld(const std::string& room) const;  // what stood at the place is in the room by now
    std::string getMade(const std::string& room) const;
  };

  JointChange(std::string books, int descriptor);  // goes on with those of another one
  static void settleBooks(const std::string& books);
  void close();
  bool removeRooms() const;

  struct Room {
    std::string path;
    dev_t device;
  };
  struct Directory {
    std::string path;  // without links
    std::size_t room;  // for what is put there
  };

  Step* findStep(const std::string& path);  // null where nothing can be made
  const Directory* findDirectory(const std::string& path);
  std::optional<std::size_t> makeRoom(const std::string& directory, dev_t device);
  std::string identify() const;
  bool note(const std::string& words);
  bool prepare(Step& step);
  bool reachesDisk() const;
  bool syncDisks(bool withHome) const;

  bool moveRoom(std::string_view from, std::string_view to) const;
  void conclude();
  void takeBack();
  bool resume();
  void readSteps(const std::string& words, bool isCopy);
  bool clearCopy();
  void takeBackResumed();
  bool counts(const Step& step) const;
  bool leaveVisible(const std::string& room, const std::string& taken) const;
  bool isSettled() const;

  // The books tell a later program what was meant; the home is their directory. All are without links.
  std::string subject_, books_, home_;
  int descriptor_ = -1;  // of the books, which are locked
  bool failed_ = false;
  std::vector<Step> steps_;
  std::unordered_map<std::string, std::size_t> numbers_;    // of the steps, by path
  std::unordered_map<std::string, Directory> directories_;  // by their names
  // Where things are made: the first one at home, and one in each directory that lies elsewhere or on another disk.
  std::vector<Room> rooms_;
  std::string serial_;  // in the names of those
};
