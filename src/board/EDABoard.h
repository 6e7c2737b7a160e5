// A board of a board design. Its first child is its body, mostly a block with holes; the layers stand beside it. A
// board can stand on another one: parallel to it on standoffs, or plugged into a connector at one of its own edges.
#pragma once

#include "board/EDAObject.h"

class EDALayerAssembly;
class GOBlockWithHoles;
class PRJSolidCuboid;

class EDABoard : public EDAObject<EDABoard, EDABoardRecord, TypeCode::designBoard> {
 public:
  using EDAObject::EDAObject;

  uint32_t modellingLevel = 1;  // 1 accurate; 0 trend, when the material of the body tells all
  struct Mounting {
    uint32_t type = 0;                     // 0 parallel, else the edge in the connector: low x, high x, low y, high y
    double standoff = 0, boardOffset = 0;  // metres from the other board, parallel and plugged in
    double connectorHeight = 0, connectorWidth = 0;  // metres; the height leads away from the other board

    bool operator==(const Mounting&) const = default;
  } mounting;
  uint32_t lengthUnit = 0;

  bool isMounted() const { return getParent() && getParent()->getTypeCode() == TypeCode::designBoard; }
  GOBlockWithHoles* getBoardBlock() const;  // its body; null without one of this form, as the others
  EDALayerAssembly* getLayerAssembly() const;
  PRJSolidCuboid* getConnectorBlock() const;
  double getThickness() const;  // metres, 0 without a body

  // Above or below the other board, as it is mounted there. Only on another board, and with a body.
  int getSide() const override;
  void setSide(int side) override { mount(mounting.type, side); }
  void changeMountType(uint32_t from, uint32_t to);  // turns the board about its middle
  void placeConnector(uint32_t mountType);

  bool canResizeInDirection(int) const override { return !isMounted(); }
  bool isLightweightForChild(const PRJTransfObj& child) const override;
  void fillDataSet(zyndata::DataSet& set) override;
  void applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous, zyndata::DataChangeRecord& record) override;
  void exchange(zyndata::Exchange& x, zyndata::DataSet& set) override;
  void appendEditedAlong(std::vector<PRJEntity*>& list) override;  // with its layers, which have the conductor

  template <class Object, class Place, class Copy>
  static void eachField(Object& board, Place& record, Copy copy) {
    copy(board.modellingLevel, record.modellingLevel, 1);
    copy(board.mounting.type, record.mountType, 4);
    copy(board.mounting.standoff, record.standoff);
    copy(board.mounting.boardOffset, record.boardOffset);
    copy(board.mounting.connectorHeight, record.connectorHeight);
    copy(board.mounting.connectorWidth, record.connectorWidth);
    copy(board.lengthUnit, record.lengthUnit);
  }

 private:
  void mount(uint32_t present, int side);  // anew; `present` is how it stands now
};
