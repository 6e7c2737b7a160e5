#include "HeadlessHost.h"

#include <stdlib.h>

#include <filesystem>

#include "ProjectText.h"
#include "geometry/PRJOverAll.h"
#include "model/records/FluidAttributeRecord.h"

HeadlessHost::Files::Files(Project& project) {
  std::error_code error;
  std::string name = (std::filesystem::temp_directory_path(error) / "zyncmd-project-XXXXXX").string();
  if (error || !mkdtemp(name.data())) return;  // what needs a file says that it cannot be copied
  std::filesystem::create_directory(std::filesystem::path(name) / "PDTemp", error);
  project.projectDirectory = directory = name;
}

HeadlessHost::Files::~Files() {
  std::error_code ignored;
  if (!directory.empty()) std::filesystem::remove_all(directory, ignored);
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
