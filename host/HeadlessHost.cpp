#include "HeadlessHost.h"

#include <fcntl.h>
#include <stdlib.h>
#include <unistd.h>

#include <filesystem>
#include <mutex>

#include "base/DeveloperLines.h"
#include "files/DirectorySearch.h"
#include "files/Paths.h"
#include "files/WriterLock.h"
#include "host/stored/ProjectText.h"

namespace {

namespace fs = std::filesystem;

// A directory of this process's own for the files of its open projects. It is locked while that lives: those of killed
// ones are removed by the next.
class ProgramFolder {
 public:
  ProgramFolder() {
    std::error_code error;
    const std::string place = fs::temp_directory_path(error);
    if (error) return;
    DirectorySearch search(place, std::string(name) + '*');
    for (auto found = search.first(); found; found = search.next()) removeAbandoned(joinPath(place, *found));
    make(place);
  }
  ProgramFolder(const ProgramFolder&) = delete;
  ProgramFolder& operator=(const ProgramFolder&) = delete;
  ~ProgramFolder() {
    std::error_code ignored;
    if (!path_.empty() && process_ == getpid()) fs::remove_all(path_, ignored);
    close();
  }

  // Empty where none can be made: what needs a file says that it cannot be copied.
  std::string makeDirectory() {
    const std::lock_guard lock(changing_);
    std::error_code error;
    const bool isThere = process_ == getpid() && fs::exists(path_, error);  // else somebody has tidied up
    if (!path_.empty() && !isThere) make(splitPath(path_).directory);
    std::string made = joinPath(path_, "XXXXXX");
    const bool isMade = !path_.empty() && mkdtemp(made.data()) && fs::create_directory(joinPath(made, "PDTemp"), error);
    return isMade ? made : std::string();
  }

 private:
  static constexpr std::string_view name = "zyncmd-project-";

  void make(const std::string& place) {
    process_ = getpid();
    do {  // again where somebody has taken it for abandoned before it was locked
      close();
      path_ = joinPath(place, std::string(name) + "XXXXXX");
      if (!mkdtemp(path_.data())) path_.clear();
    } while (!path_.empty() && lock(path_) == WriterLock::refused);
  }
  WriterLock lock(const std::string& folder) {
    descriptor_ = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_NOFOLLOW | O_CLOEXEC);
    if (descriptor_ < 0) return WriterLock::unknown;
    const WriterLock lock = lockForWriter(descriptor_);
    return isStillAt(folder, descriptor_) ? lock : WriterLock::refused;
  }
  void close() {
    if (descriptor_ >= 0) ::close(descriptor_);
    descriptor_ = -1;
  }
  void removeAbandoned(const std::string& folder) {
    std::error_code ignored;
    if (lock(folder) == WriterLock::taken) fs::remove_all(folder, ignored);
    close();
  }

  std::mutex changing_;
  std::string path_;
  int descriptor_ = -1, process_ = 0;
};

}  // namespace

HeadlessHost::Files::Files(Project& project) : process(getpid()) {
  static ProgramFolder folder;
  project.projectDirectory = directory = folder.makeDirectory();
}

HeadlessHost::Files::~Files() {
  std::error_code ignored;
  if (!directory.empty() && process == getpid()) fs::remove_all(directory, ignored);
}

HeadlessHost::Content::Content(Project& project, const zynscript::XMLNode* stored) {
  keepStandardOutput();
  if (stored) {
    readProject(*stored, project);
    return;
  }
  project.projectData.setTitle("");  // until a user gives one
  TypedAttributeRecord air = findAttributeClass(AttributeType::fluid)->makeRecord("Air", &project.getUnitSettings());
  project.attributes.createAttribute(air);
  project.setDomainFluid(air.get<EntityRecord>().serial);
}

HeadlessHost::HeadlessHost(const zynscript::XMLNode* stored) : content_(project, stored) {
  project.state.modelStored();
}
HeadlessHost::~HeadlessHost() = default;
