#include "HeadlessHost.h"

#include "ProjectText.h"
#include "geometry/PRJOverAll.h"
#include "model/records/FluidAttributeRecord.h"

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
