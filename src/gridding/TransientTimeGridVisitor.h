// Gives the time steps of a transient solution the moments at which powers, sources and fans change. All active objects
// that users have put into the model count, wherever they stand; what a part makes for itself has its heat from the
// part.
#pragma once

class PRJGridList;
class PRJSourceCuboid;
class PRJTransfObj;
class PRJTransientP;

class TransientTimeGridVisitor {
 public:
  explicit TransientTimeGridVisitor(PRJGridList& steps) : steps_(steps) {}
  void visit(PRJTransfObj& root);

 private:
  void add(PRJTransfObj& object, const PRJTransientP* transient);
  void addSource(PRJSourceCuboid& cuboid);

  PRJGridList& steps_;
};
