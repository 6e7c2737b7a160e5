// The solution of a stored project. It lies in the project's directory or, where the user has chosen another place for
// results, in a directory of the project's name there; the project's file "solution" names that place. Every refusal
// says why, and leaves all as it was.
#pragma once

#include <memory>
#include <string>

#include "solution/PDSolution.h"

class HostSolution {
 public:
  explicit HostSolution(std::string projectDirectory);

  PDSolution* open();  // made at the first call; null where it cannot be made
  bool exists() const;

  // Takes over another one's results in place of its own. Null or without any: it has none then.
  bool replaceBy(HostSolution* other);
  bool moveTo(const std::string& directory);
  bool remove();

 private:
  std::string getPath() const { return PDNode::makeSolutionPath(root_, 0); }
  bool isInUse();  // by the solver; with a note
  bool copyTo(const std::string& root);

  std::string project_, root_;
  std::unique_ptr<PDSolution> solution_;
};
