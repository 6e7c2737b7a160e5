// What is raised when a directory of a solution cannot be made, deleted or copied, or lacks a part. `what` names the
// kind, the detail the path or name that it concerns. Nodes catch it and keep code and detail as their last error.
#pragma once

#include <stdexcept>
#include <string>

class PDError : public std::runtime_error {
 public:
  unsigned getCode() const { return code_; }
  const std::string& getDetail() const { return detail_; }

 protected:
  PDError(unsigned code, const char* message, std::string detail)
      : std::runtime_error(message), code_(code), detail_(std::move(detail)) {}

 private:
  unsigned code_;
  std::string detail_;
};

struct PDECannotDelete : PDError {
  explicit PDECannotDelete(std::string detail) : PDError(104, "Cannot delete directory/file ", std::move(detail)) {}
};
struct PDECannotCopy : PDError {
  explicit PDECannotCopy(std::string detail) : PDError(105, "Cannot copy directory/file ", std::move(detail)) {}
};
struct PDECannotWrite : PDError {
  explicit PDECannotWrite(std::string detail) : PDError(106, "Cannot write directory/file ", std::move(detail)) {}
};
struct PDECannotCreate : PDError {
  explicit PDECannotCreate(std::string detail) : PDError(107, "Cannot create directory/file ", std::move(detail)) {}
};
struct PDEIncompleteProjectData : PDError {
  explicit PDEIncompleteProjectData(std::string detail) : PDError(109, "Incomplete project data", std::move(detail)) {}
};
