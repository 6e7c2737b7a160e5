/*
 * Prints the face as any primitive, then the flow attached to it or a line saying there is none.
 */
#include "geometry/PRJFixedFlowPrimRectangle.h"

#include <ostream>

std::ostream& PRJFixedFlowPrimRectangle::print(std::ostream& stream) const {
  Primitive::print(stream);
  const PRJEntity* const flow = attachments().find("fixedflow", "object");
  return flow ? stream << "Attached PRJFixedFlowP - \n" << *flow : stream << "No Attached PRJFixedFlowP\n";
}
