/*
 * Copies, visits and prints a time patch, mostly by handing over to the visitor or to the shared
 * print routine.
 */
#include "grid/PRJTimePatch.h"

#include "model/ZYNVisitor.h"

std::unique_ptr<PRJTimePatch> PRJTimePatch::clone() const {
  auto copy = std::make_unique<PRJTimePatch>(*this);
  // A list refuses a second patch with the same serial, so the copy gets its own.
  copy->makeNewSerial();
  return copy;
}

void PRJTimePatch::accept(ZYNVisitor& visitor) { visitor.visitPRJTimePatch(*this); }

std::ostream& PRJTimePatch::print(std::ostream& stream) const {
  return printValues(stream, {"TimePatch ",
                              {"start time        ", "start time unit   ", "end time          ", "end time unit     ",
                               "TimePatchStep     "}});
}
