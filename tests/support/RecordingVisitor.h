// A visitor that notes the name of every operation it is called with, in order.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "model/ZYNVisitor.h"

// Appends one string for each visit to calls, so that a test can check the order of a traversal.
// The two public settings answer the traversal's questions and have to be set before it starts.
class RecordingVisitor : public ZYNVisitor {
 public:
  std::vector<std::string> calls;
  uint32_t traversalMode = 0;
  bool inactiveToo = false;

  uint32_t getTraversalMode() override { return traversalMode; }
  bool visitsInactive() override { return inactiveToo; }
  void reservedVisit185(uint32_t) override { calls.push_back("reservedVisit185"); }

// The class name is pasted into both the method's name and the noted text, so the two cannot
// differ.
#define VISIT(Class) \
  void visit##Class(Class&) override { calls.push_back("visit" #Class); }
#define LEAVE(Class) \
  void leave##Class(Class&) override { calls.push_back("leave" #Class); }
#define STEP(operation, Class) \
  void operation(Class&) override { calls.push_back(#operation); }
#include "model/VisitorOperations.def"
};
