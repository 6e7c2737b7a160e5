// What is written beside a path until it is complete and takes the path's place: a hidden file, or a hidden directory
// next to that file. Both go with this object. A lock on the file tells others that somebody is at work: what a killed
// process has left is removed by the next object for the same path.
#pragma once

#include <string>
#include <string_view>

class Unfinished {
 public:
  explicit Unfinished(std::string path, unsigned permissions = 0600);
  Unfinished(const Unfinished&) = delete;
  Unfinished& operator=(const Unfinished&) = delete;
  ~Unfinished();

  // Of the empty file, open for reading and writing; -1 when none can be made there.
  int getDescriptor() const { return descriptor_; }
  // Where the directory may be made, or anything else.
  std::string getDirectory() const { return directoryOf(file_); }

  bool takePlace();  // the file

  // Of the file or the directory of one.
  static bool isName(std::string_view name) { return name.starts_with('.') && name.find(mark) != name.npos; }
  static constexpr std::string_view mark = ".unfinished-";
  // Whether it lies in the directory of one, with which it reaches the disk and takes its place.
  static bool holds(std::string_view path);
  // Unless somebody is at work on it.
  static void removeAbandoned(const std::string& file);

 private:
  std::string nameFile(const std::string& ending) const;
  bool make(const std::string& file, unsigned permissions);
  static std::string directoryOf(const std::string& file) { return file + ".d"; }
  static void removeBoth(const std::string& file);

  std::string path_, file_;
  int descriptor_ = -1;
  bool finished_ = false;
};
