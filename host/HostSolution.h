// The solution of a stored project. It lies in the project's directory or, where the user has chosen another place for
// results, in a directory of the project's name there, which the project's file "solution" names. Projects come by mail
// and as copies, so the place has a mark, the file "project", with the number of its project's directory: no copy has
// that number. Only that project changes or removes the results; any other keeps its own in its directory. Where it is
// not to be found, or a link stands among the results, these are only read, until `change` copies them or makes them
// this project's.
#pragma once

#include <memory>
#include <optional>
#include <string>

#include "files/JointChange.h"
#include "solution/PDSolution.h"

class PRJGrid;
class Project;

class HostSolution {
 public:
  // `madeAt` is the project's directory or, while a new project is being made, the one that will become it. Without the
  // project's lock, the results are only read.
  HostSolution(std::string projectDirectory, const std::string& madeAt, bool isLocked);

  PDSolution* open();  // made at the first call; null, with a note, where it cannot be made
  bool exists() const;
  bool hasFields();  // of its own, from the solver, and not a grid alone

  // Make the solution part of a change to the project; each refusal says why. Once that is finished, `follow`.
  //
  // Into another directory for results, unless that is null, and with the results of the source: its own, those of
  // another project, or none.
  bool change(JointChange& change, const std::string* directory, HostSolution* source);
  bool remove(JointChange& change);
  void follow();

 private:
  struct Mark {
    std::string project, number;
    bool operator==(const Mark&) const = default;
  };

  static std::optional<Mark> readMark(const std::string& place);
  std::string findOwner(const std::string& place) const;  // its path; empty where nothing tells
  bool mayTake(const std::string& place) const;           // else with a note
  bool writeMark(JointChange& change, const std::string& place) const;
  bool renewMark(JointChange& change) const;  // of a project that was renamed by hand
  std::string chooseRoot(const std::string* directory, bool keepsResults) const;
  void takePlace(const std::string& root, bool isKnown);
  static std::string whyOnlyRead(const std::string& root);
  bool isLost() const;
  bool hasOwnAt(const std::string& place) const;
  bool choosePlace(JointChange& change) const;
  std::string getPath() const { return PDNode::makeSolutionPath(root_, 0); }
  bool isInUse();  // by the solver; with a note
  bool copyTo(const std::string& place, bool isMoved);
  void leave(JointChange& change) const;

  const std::string project_;
  const Mark mark_;
  const bool isLocked_;
  std::string root_, nextRoot_;
  bool isOwn_ = true;  // else it may belong to somebody else, or may not be written: nothing changes there
  std::unique_ptr<PDSolution> solution_;
};

struct MadeGrid {
  std::unique_ptr<PRJGrid> grid;  // null without geometry or a domain
  bool isKept = false;            // then it is as the solver finds it
};

// Lays the grid of the project, says what it loses, and keeps it in the solution, if there is one. All that the user
// has to know goes to the model's message sink. The fields of the solver are those of the stored model, and stay while
// the project is marked as changed: `isAsStored` of the host takes the mark away when all is as before.
MadeGrid makeAndKeepGrid(Project& project, PDSolution* solution = nullptr);
