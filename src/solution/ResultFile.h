// Binary result files, which the application and the solver exchange: some begin with a header text, then follow a
// marker of the writer's byte order and 32-bit words. A reader has a file object of its own, so a file can be read
// while its node appends to it.
#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "files/OSFile.h"
#include "zynssv/ZYNSerial.h"

constexpr std::size_t wordSize = sizeof(std::uint32_t);

enum class WordOrder { forwards, backwards };  // of a serial's four words

class ResultReader {
 public:
  // Nothing when there is no such file, or it does not begin like this.
  static std::optional<ResultReader> open(const std::string& path, std::string_view header = {});

  // Turned round when the writer's byte order differs. These answer whether all was there.
  bool word(void* to) { return words(to, 1) == 1; }
  std::size_t words(void* to, std::size_t count);  // how many there were
  bool serial(ZYNSerial& to, WordOrder order);
  // Every whole record that is left, one after the other. They are read many at a time.
  void records(std::size_t wordCount, const std::function<void(const std::uint32_t*)>& take);
  bool skip(std::uint64_t bytes);
  // To be compared with a count that the file gives, before there is made room for so much.
  std::uint64_t bytesLeft() const { return left_; }
  bool isSwapped() const { return swapped_; }

 private:
  std::unique_ptr<OSFile> file_;
  std::uint64_t left_ = 0;
  bool swapped_ = false;
};

// How a file is built that grows record by record.
struct RecordForm {
  std::size_t recordSize;                     // in bytes
  std::string_view header = {};               // a text before the marker
  std::optional<std::uint32_t> version = {};  // a word between the marker and the first record
};

// Over a file that is open for writing, in binary form.
class ResultWriter {
 public:
  explicit ResultWriter(OSFile& file, std::string_view header = {});  // begins the file
  // Over one that is open for append, while nobody else writes to it: goes on in the byte order that it has, behind its
  // last whole record; what a writer was killed over is cut off. Begins it where even its beginning is not whole. A
  // file that begins otherwise stays as it is, and its `close` answers false.
  static ResultWriter goOn(OSFile& file, const RecordForm& form);

  bool word(const void* from) { return words(from, 1); }
  bool words(const void* from, std::size_t count);
  bool serial(const ZYNSerial& from, WordOrder order);
  bool ok() const { return ok_; }  // all has been written so far; after a failure nothing more is

 private:
  ResultWriter(OSFile& file, bool ok, bool swapped) : file_(file), ok_(ok), swapped_(swapped) {}

  OSFile& file_;
  bool ok_, swapped_ = false;
};

// Turns each of the words round.
void swapWords(void* words, std::size_t count);
