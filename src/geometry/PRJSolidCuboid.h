// The solid block, from which users and smart parts build most bodies.
#pragma once

#include "geometry/BoardComponentBody.h"
#include "geometry/PRJCuboid.h"
#include "geometry/Primitive.h"
#include "geometry/SolidBody.h"

class GeomGridInterface;
struct BlockWithHolesRecord;

class PRJSolidCuboid
    : public BoardComponentBody<
          SolidBody<Primitive<PRJSolidCuboid, PRJCuboid, TypeCode::solidCuboid, &ZYNVisitor::visitPRJSolidCuboid>>> {
 public:
  static constexpr auto attachRules = solidRules(notOn(7));
  using BoardComponentBody::BoardComponentBody;
  PRJSolidCuboid(const PRJSolidCuboid& other)  // asks the grid for itself
      : BoardComponentBody(other), nodeCode_(other.nodeCode_) {}
  PRJSolidCuboid& operator=(const PRJSolidCuboid&) = default;
  // The solid block that covers the same space as a block with holes, under its serial and name.
  PRJSolidCuboid(const PRJTransfObj& block, const BlockWithHolesRecord& record);

  bool hasVolume() const override { return getCollapsedTo() == 0; }
  uint32_t getSolidRegionCode() const override { return getRegionCodeFromAttributes(); }
  uint32_t getRegionCodeFromAttributes() const;  // a block that a current heats is a solid, too
  bool hasPositiveTotalPower() const;
  int getGlobalElectricalDirection() const;  // 0 the longest, or a global axis

  // The nodes of a package's network that the block is, as PRJNetwork codes them; 0: none.
  uint32_t getNodeCode() const { return nodeCode_; }
  void setNodeCode(uint32_t code) { nodeCode_ = code; }

  // The box of the grid cells that cover the block. Asked again when the block has moved or was resized.
  ZYNDoubleBox getCachedCellExtent(GeomGridInterface& grid);
  void clearCachedGeometry() override { coveredBox_ = {}; }

 protected:
  void offerSettings(zyndata::LocationDataSet& set) const override;
  AttachFace faceKey(int face) const override { return face == 7 ? AttachFace("AllFaces") : PRJCuboid::faceKey(face); }

 private:
  uint32_t nodeCode_ = 0;
  ZYNDoubleBox coveredBox_, cellExtent_;  // the block's global box, and the cells that were found for it
};
