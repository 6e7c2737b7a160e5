/*
 * Reads and writes binary files of 32-bit words behind an optional header and a marker. The marker
 * is compared once, on opening; from then on the words functions turn the bytes where needed, so
 * callers see the order of this machine. A reader keeps count of the bytes left, and a writer
 * keeps whether it has failed. goOn joins the two: it opens a reader on the file it will append
 * to, to learn how that file begins.
 */
#include "solution/ResultFile.h"

#include <algorithm>
#include <cstring>
#include <vector>

namespace {

constexpr std::uint32_t marker = 0;  // of a writer whose words begin with their lowest byte

// Whether a file of this size, which ends inside its marker, can have been begun with the header. Every marker begins
// with zeros.
bool isCutBeginning(const std::string& path, std::size_t size, std::string_view header) {
  OSFile file(path);
  std::string start(size, '\0');
  // With the header "AB" a file of three bytes must be "AB" and a zero. An empty file passes too.
  return file.open(FileMode::read) && file.read(start.data(), size) == size &&
         std::string(header).append(wordSize, '\0').starts_with(start);
}

}  // namespace

void swapWords(void* words, std::size_t count) {
  auto* const bytes = static_cast<unsigned char*>(words);
  for (std::size_t i = 0; i < count; ++i) std::reverse(bytes + i * wordSize, bytes + (i + 1) * wordSize);
}

std::optional<ResultReader> ResultReader::open(const std::string& path, std::string_view header) {
  ResultReader reader;
  reader.file_ = std::make_unique<OSFile>(path);
  OSFile& file = *reader.file_;
  if (!file.isRegularFile() || !file.open(FileMode::read)) return std::nullopt;
  std::string start(header.size(), '\0');
  if (file.read(start.data(), start.size()) != header.size() || start != header) return std::nullopt;
  reader.left_ = static_cast<std::uint64_t>(std::max<std::int64_t>(file.getSize() - file.tell(), 0));
  std::uint32_t order;
  // Still read as it stands, since swapped_ is false until the next line. It also takes the
  // marker's four bytes off left_, which then counts only what follows.
  if (!reader.word(&order)) return std::nullopt;
  reader.swapped_ = order != marker;
  return reader;
}

std::size_t ResultReader::words(void* to, std::size_t count) {
  const std::size_t found = file_->read(to, count * wordSize) / wordSize;
  // The file may have grown since it was opened, and more can arrive than was counted. The count
  // then stops at 0 instead of wrapping round.
  left_ -= std::min<std::uint64_t>(left_, found * wordSize);
  if (swapped_) swapWords(to, found);
  return found;
}

void ResultReader::records(std::size_t wordCount, const std::function<void(const std::uint32_t*)>& take) {
  constexpr std::size_t wordsAtOnce = 1 << 16;
  // Records of 5 words are read 13107 at a time; one longer than a block is read alone. The word
  // count must not be 0.
  const std::size_t most = std::max<std::size_t>(wordsAtOnce / wordCount, 1);
  std::vector<std::uint32_t> block;
  while (const std::size_t count = std::min<std::uint64_t>(most, left_ / (wordCount * wordSize))) {
    block.resize(count * wordCount);
    const std::size_t found = words(block.data(), block.size()) / wordCount;
    for (std::size_t i = 0; i < found; ++i) take(block.data() + i * wordCount);
    // The file gave less than was counted. When nothing more arrives, left_ stays as it is, and
    // without this return the loop would not end.
    if (found < count) return;
  }
}

bool ResultReader::skip(std::uint64_t bytes) {
  if (bytes > left_ || !file_->seek(file_->tell() + static_cast<std::int64_t>(bytes))) return false;
  left_ -= bytes;
  return true;
}

bool ResultReader::serial(ZYNSerial& to, WordOrder order) {
  zynserial plain;
  // Goes through a local serial, so the caller's stays as it was when the file is too short.
  if (words(plain.words.data(), plain.words.size()) != plain.words.size()) return false;
  if (order == WordOrder::backwards) std::ranges::reverse(plain.words);
  to = plain;
  return true;
}

ResultWriter::ResultWriter(OSFile& file, std::string_view header)
    : file_(file), ok_(header.empty() || file.writeNoFlush(header.data(), header.size())) {
  word(&marker);
}

ResultWriter ResultWriter::goOn(OSFile& file, const RecordForm& form) {
  file.write("", 0);  // what has been written so far is to be found in the file
  const std::size_t size = static_cast<std::size_t>(file.getSize());
  // With a header of 8 bytes and a version this is 16. A file of 12 bytes then has its marker but
  // no version, and is begun anew below.
  const std::size_t firstRecord = form.header.size() + wordSize + (form.version ? wordSize : 0);
  const auto begun = ResultReader::open(file.getFullPath(), form.header);
  if (size < firstRecord) {
    if ((begun || isCutBeginning(file.getFullPath(), size, form.header)) && file.truncate(0)) {
      ResultWriter anew(file, form.header);
      if (form.version) anew.word(&*form.version);
      return anew;
    }
  } else if (begun) {
    // With records of 20 bytes behind 16, a file of 70 bytes has 54 % 20 = 14 too many and is cut
    // to 56, which leaves two whole records.
    const std::size_t excess = (size - firstRecord) % form.recordSize;
    if (excess == 0 || file.truncate(static_cast<std::int64_t>(size - excess))) return {file, true, begun->isSwapped()};
  }
  file.giveUp();
  return {file, false, false};
}

bool ResultWriter::words(const void* from, std::size_t count) {
  std::vector<std::uint32_t> turned;
  // Turned in a copy, because the words belong to the caller and are const.
  if (swapped_) {
    turned.resize(count);
    std::memcpy(turned.data(), from, count * wordSize);
    swapWords(turned.data(), count);
    from = turned.data();
  }
  ok_ = ok_ && file_.writeNoFlush(from, count * wordSize);
  return ok_;
}

bool ResultWriter::serial(const ZYNSerial& from, WordOrder order) {
  zynserial plain = from;
  if (order == WordOrder::backwards) std::ranges::reverse(plain.words);
  return words(plain.words.data(), plain.words.size());
}
