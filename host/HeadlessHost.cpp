#include "HeadlessHost.h"

#include "geometry/PRJOverAll.h"
#include "model/records/FluidAttributeRecord.h"

HeadlessHost::HeadlessHost() {
  PRJOverAll& domain = *project.getThermalDomain();
  domain.setName("System");  // as its sheet says
  nodes_.rename(domain);
  TypedAttributeRecord air = findAttributeClass(AttributeType::fluid)->makeRecord("Air", &project.unitSettings);
  project.attributes.createAttribute(air);
  project.setDomainFluid(air.get<EntityRecord>().serial);
  project.state.modified = 0;
}
