// The visitor of the project model. Every model object has an `accept` that calls the operation named after its class;
// objects with children walk them and close with the leave operation. A visitor overrides what it wants to see, is made
// for one walk, and is asked for its results afterwards.
#pragma once

#include <cstdint>

#define VISIT(Class) class Class;
#define LEAVE(Class)
#define STEP(operation, Class)
#include "model/VisitorOperations.def"

class ZYNVisitor {
 public:
#define VISIT(Class) \
  virtual void visit##Class(Class&) {}
#define LEAVE(Class) \
  virtual void leave##Class(Class&) {}
#define STEP(operation, Class) \
  virtual void operation(Class&) {}
#include "model/VisitorOperations.def"

  // How deep the walk goes, asked anew at each decision:
  //   0  containers show their children, smart parts the primitives that they build; materials, circuits and wires show
  //      nothing of what they hold
  //   1  as 0, without deactivated children
  //   2  a smart part is one object; materials, circuits and wires show what they hold
  //   3  as 2, and the geometric model shows itself alone
  // Any other mode counts as 0, except that materials, circuits and wires show what they hold.
  virtual uint32_t getTraversalMode() { return 0; }
  // Whether objects are visited that the running product does not have.
  virtual bool visitsInactive() { return false; }
  // Whether a container's child is walked, with all that is below it.
  virtual bool acceptsChild(PRJTransfObj&) { return true; }
  virtual bool visitsSmartPartChildren() { return true; }
  // Called by smart assemblies for each type of attribute that they hold.
  virtual void reservedVisit185(uint32_t /*attributeType*/) {}

 protected:
  ~ZYNVisitor() = default;
};
