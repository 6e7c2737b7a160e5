#pragma once

#include "solution/PDNode.h"

class PDFile : public PDNode {
 public:
  explicit PDFile(std::string_view name, bool text = false, bool readOnly = false);

  bool create() override;

  // What was open before is closed. For anything but reading the node has to be built and not read-only.
  bool open(FileMode mode);
  bool openRead() { return open(FileMode::read); }
  bool openWrite() { return open(FileMode::write); }
  bool openAppend() { return open(FileMode::append); }
  bool reopenForWrite();  // makes the file where it is missing, and opens it empty

  // Replaces this file by another one.
  bool copyFrom(const std::string& path, bool move = false);

 protected:
  std::string makePath(const std::string& directory) const override;

 private:
  bool text_;
};
