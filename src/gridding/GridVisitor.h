// The base of the visitors with which the grid generator walks the model. Which classes they take, and how, stands in
// GridObjects.def; a visitor declares its visits from that table, and defines them from its column:
//
//   #define GRID_OBJECT(Class, spaces, constraints, ...) GRID_VISIT_##spaces(GenSolGridVisitor, Class)
//   #include "gridding/GridObjects.def"
#pragma once

#include <cstdio>

#include "board/PRJQXNet.h"
#include "geometry/PRJCutOut.h"
#include "geometry/PRJExtractRectangle.h"
#include "geometry/PRJFanPrimRectangle.h"
#include "geometry/PRJFixedFlowPrimRectangle.h"
#include "geometry/PRJNetworkCuboid.h"
#include "geometry/PRJOverAll.h"
#include "geometry/PRJPCBPrimitiveCuboid.h"
#include "geometry/PRJRegionCuboid.h"
#include "geometry/PRJResistanceCuboid.h"
#include "geometry/PRJSlopingPlate.h"
#include "geometry/PRJSolidCuboid.h"
#include "geometry/PRJSolidInvertedTet.h"
#include "geometry/PRJSolidPrism.h"
#include "geometry/PRJSolidTet.h"
#include "geometry/PRJSourceCuboid.h"
#include "geometry/PRJSupplyRectangle.h"
#include "model/PRJComposite.h"
#include "model/ZYNVisitor.h"
#include "smartparts/GODie.h"
#include "smartparts/GOEnclosure.h"
#include "smartparts/GOExtractRectangle.h"
#include "smartparts/GOFan.h"
#include "smartparts/GOFixedFlow.h"
#include "smartparts/GOHeatSink.h"
#include "smartparts/GOHoledCuboid.h"
#include "smartparts/GOPerforatedPlate.h"
#include "smartparts/GORecircDevBase.h"
#include "smartparts/GOSlopingPlate.h"
#include "smartparts/GOSquareDiffuser.h"
#include "smartparts/GOSupplyRectangle.h"
#include "smartparts/GOTEC.h"
#include "smartparts/electronics/GOComponent.h"
#include "smartparts/electronics/GONetwork.h"
#include "smartparts/electronics/GOPCB.h"
#include "smartparts/electronics/SmartAssembly.h"

#define GRID_VISIT_whole(Visitor, Class) \
  void Visitor::visit##Class(Class& object) { visitWhole(object); }
#define GRID_VISIT_parts(Visitor, Class) \
  void Visitor::visit##Class(Class& part) { part.walkPrimitives(*this); }
#define GRID_VISIT_frame(Visitor, Class)       \
  void Visitor::visit##Class(Class& part) {    \
    if (part.build()) visitPRJComposite(part); \
  }
#define GRID_VISIT_none(Visitor, Class) \
  void Visitor::visit##Class(Class&) {}
#define GRID_VISIT_own(Visitor, Class)

class GridVisitor : public ZYNVisitor {
 public:
  // What a grid can do nothing with. It is named for developers.
  void visitPRJEntity(PRJEntity& entity) override { std::fprintf(stderr, "Entity      : [%s]\n", entity.getName()); }

 protected:
  ~GridVisitor() = default;

  void visitWhole(PRJTransfObj& object) { object.PRJTransfObj::accept(*this); }
};
