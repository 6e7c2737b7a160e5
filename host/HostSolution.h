// The solution of a stored project. It lies in the project's directory or, where the user has chosen another place for
// results, in a directory of the project's name there. The project's file "solution" names that place, and the file
// "project" there the project that it belongs to: a copy of that project leaves it alone.
#pragma once

#include <memory>
#include <string>

#include "files/JointChange.h"
#include "solution/PDSolution.h"

class HostSolution {
 public:
  // The project is locked, or does not exist yet.
  explicit HostSolution(std::string projectDirectory);

  PDSolution* open();  // made at the first call; null where it cannot be made
  bool exists() const;
  bool hasFields();  // of the solver, and not a grid alone

  // Make the solution part of a change to the project; each refusal says why. Once that is finished, `follow`.
  //
  // Into another directory for results, unless that is null, and with the results of the source: its own, those of
  // another project, or none.
  bool change(JointChange& change, const std::string* directory, HostSolution* source);
  bool remove(JointChange& change);
  void follow();

 private:
  std::string getPath() const { return PDNode::makeSolutionPath(root_, 0); }
  bool isInUse();  // by the solver; with a note
  bool copyTo(const std::string& place, bool isMoved);
  void leave(JointChange& change) const;

  std::string project_, root_, nextRoot_;
  std::unique_ptr<PDSolution> solution_;
};
