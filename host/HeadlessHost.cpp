#include "HeadlessHost.h"

#include <fcntl.h>
#include <stdlib.h>
#include <unistd.h>

#include <filesystem>

#include "ProjectText.h"
#include "files/DirectorySearch.h"
#include "files/Paths.h"
#include "files/WriterLock.h"
#include "geometry/PRJOverAll.h"
#include "model/records/FluidAttributeRecord.h"

namespace {

constexpr std::string_view folderName = "zyncmd-project-";

// Of projects whose program was killed. Who lives has his locked.
void removeAbandonedFolders(const std::string& place) {
  DirectorySearch search(place, std::string(folderName) + '*');
  for (auto name = search.first(); name; name = search.next()) {
    const std::string folder = joinPath(place, *name);
    const int descriptor = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_NOFOLLOW | O_CLOEXEC);
    if (descriptor < 0) continue;
    std::error_code ignored;
    if (lockForWriter(descriptor) == WriterLock::taken && isStillAt(folder, descriptor))
      std::filesystem::remove_all(folder, ignored);
    close(descriptor);
  }
}

}  // namespace

HeadlessHost::Files::Files(Project& project) {
  std::error_code error;
  const std::string place = std::filesystem::temp_directory_path(error);
  static const bool isTidy = (removeAbandonedFolders(place), true);
  std::string name;
  do {  // again where somebody has removed it before it was locked
    if (lock >= 0) close(lock);
    name = joinPath(place, std::string(folderName) + "XXXXXX");
    if (error || !isTidy || !mkdtemp(name.data())) return;  // what needs a file says that it cannot be copied
    lock = open(name.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  } while (lock >= 0 && lockForWriter(lock) != WriterLock::unknown && !isStillAt(name, lock));
  std::filesystem::create_directory(std::filesystem::path(name) / "PDTemp", error);
  project.projectDirectory = directory = name;
}

HeadlessHost::Files::~Files() {
  std::error_code ignored;
  if (!directory.empty()) std::filesystem::remove_all(directory, ignored);
  if (lock >= 0) close(lock);
}

HeadlessHost::Content::Content(Project& project, zyndata::AttributeResolver& resolver,
                               const zynscript::XMLNode* stored) {
  if (stored) {
    readModel(*stored, project, resolver);
    return;
  }
  project.getThermalDomain()->setName("System");  // as its sheet says
  TypedAttributeRecord air = findAttributeClass(AttributeType::fluid)->makeRecord("Air", &project.unitSettings);
  project.attributes.createAttribute(air);
  project.setDomainFluid(air.get<EntityRecord>().serial);
}

HeadlessHost::HeadlessHost(const zynscript::XMLNode* stored) : content_(project, resolver_, stored) {
  if (stored) readSettings(*stored, project, *this);
  project.state.modified = 0;
}
