// A file or directory of a solution, which the solver works on at the same time. Nodes form a tree that follows the one
// on disk; what they are asked for first, such as `exists`, they look up there. A read-only node finds what others have
// made, and creates, empties and overwrites nothing. Used by one thread at a time.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "files/OSFile.h"
#include "solution/PDError.h"

class PDDirectory;

class PDNode {
 public:
  struct LastError {
    unsigned code = 0;
    std::string text;
  };
  static constexpr unsigned readOnlyError = 203;

  // With an index of 0 or more the name ends in it: "msp_3".
  explicit PDNode(std::string_view name, bool readOnly = false, int index = -1);
  PDNode(const PDNode&) = delete;
  PDNode& operator=(const PDNode&) = delete;
  virtual ~PDNode() = default;

  static std::string makeIndexedName(std::string_view text, unsigned index);
  static std::string makeValueName(std::string_view text, float value);  // "temperature_3.00000e+02"
  // Of scenario 0, or another one; empty without a project directory.
  static std::string makeSolutionPath(std::string_view projectDirectory, unsigned scenario);

  const std::string& getName() const { return name_; }
  void setName(std::string_view name);
  int getIndex() const { return index_; }
  PDDirectory* getParent() const { return parent_; }
  // Of a directory it ends in '/'. Empty where a name above is: such a node has no file.
  const std::string& getPath() const { return path_; }
  bool isReadOnly() const { return readOnly_; }
  virtual void setReadOnly(bool readOnly) { readOnly_ = readOnly; }

  // Finds the node on disk or, unless it is read-only, makes it. `isBuilt` is the answer of the last time.
  virtual bool build();
  bool isBuilt() const { return built_; }
  virtual bool create() = 0;
  bool exists() const;
  bool isReadable() const;
  bool isWritable() const;
  // Whether the file is still the one that this stamp was taken of. False before the node's first use of it.
  bool isUnchangedSince(const FileStamp& stamp) const { return file_ && file_->getStamp() == stamp; }

  // What the kinds of nodes do in their own ways.
  virtual bool purgeResults() { return true; }
  virtual bool writeStatus() { return true; }
  virtual void readStatus() {}
  virtual bool isLocked(int /*tries*/) { return false; }
  virtual void closeFiles() { file_.reset(); }

  // Made at the first use; null without a path.
  OSFile* getFileObject();
  bool resetFileObject();

  const LastError& getLastError() const { return lastError_; }
  void recordError(const PDError& error) { lastError_ = {error.getCode(), error.getDetail()}; }

 protected:
  // Runs a step that changes the disk. Refused on a read-only node; a PDError becomes the last error.
  template <class Step>
  bool changing(Step&& step) {
    if (isRefused()) return false;
    try {
      return step();
    } catch (const PDError& error) {
      recordError(error);
      return false;
    }
  }
  bool isRefused();  // and notes why, in place of the last error
  void setBuilt(bool built) { built_ = built; }

  virtual std::string makePath(const std::string& directory) const = 0;  // below its parent's path, or without one
  virtual void updatePath();

 private:
  friend class PDDirectory;

  std::string name_, path_;
  int index_;
  bool readOnly_, built_ = false;
  PDDirectory* parent_ = nullptr;
  std::unique_ptr<OSFile> file_;
  LastError lastError_;
};
