// The common part of the data set of every positioned object: its name, activation, display, size and position, with
// the attached attributes, the notes and, where it can join one, its groups. Concrete data sets derive from it and add
// their settings with ids from 147 upward.
#pragma once

#include <memory>

#include "data/BoundedDoubleValue.h"
#include "data/DoubleTriplet.h"
#include "data/StringProperty.h"
#include "data/Units.h"
#include "datasets/AttachmentDataSet.h"
#include "datasets/DisplayEnums.h"
#include "datasets/ExactPlace.h"
#include "datasets/GeometryDataSet.h"
#include "datasets/GroupAttachmentDataSet.h"
#include "datasets/NoteDataSet.h"

namespace zyndata {

class LocationDataSet : public Cloned<LocationDataSet, GeometryDataSet> {
 public:
  explicit LocationDataSet(AttributeResolver* resolver);
  ~LocationDataSet() override;

  ExactPlace exactPlace{*this, 127, "exactPlace"};
  StringProperty name{*this, 128, "name"};
  Switch deActivate{*this, 129, "deActivate"};
  Switch localizeGrid{*this, 130, "localizeGrid"};
  LengthUnit lengthUnit{*this, 131, "lengthUnit"};
  Switch hide{*this, 132, "hide"};
  VisualizationStateEnum visualizationState{*this, 133};
  BoundedDoubleValue transparency{*this, 134, "transparency", nullptr, atLeast(0), atMost(1)};  // as it appears
  BoundedDoubleValue specifiedTransparency{*this, 135, "specifiedTransparency"};                // -1: the parent's
  DoubleTriplet size{*this, 136, {"sizeX", "sizeY", "sizeZ"}, lengthUnit, above(0), atMost(1e15)};
  DoubleTriplet position{*this, 140, {"positionX", "positionY", "positionZ"}, lengthUnit, atLeast(-1e15), atMost(1e15)};
  CollapseEnum collapse{*this, 144};
  Switch ignoreGeometry{*this, 145, "ignoreGeometry"};  // these two for assemblies alone
  Switch lightweight{*this, 146, "lightweight"};

  bool canBeDeactivated = true;  // else an active object only shows the setting

  AttachmentDataSet& getAttachmentDataSet() { return attachments_; }
  NoteDataSet& getNoteDataSet() { return notes_; }
  GroupAttachmentDataSet* getGroupAttachmentDataSet() { return groups_.get(); }  // null unless it was created
  GroupAttachmentDataSet& createGroupAttachmentDataSet();                        // once; then the same
  virtual void setAttachment(const Interface::IProperty* attribute) { attachments_.setAttachment(attribute); }

  void setPositionVisible(int axis, bool shown) { position[axis].setVisible(shown); }  // 0 x, 1 y, 2 z
  void updateDeActivateVisibility();
  // Loads name, activation, own grid, hiding, collapse, length unit, size and position of another object.
  void assignValues(const LocationDataSet& other);

  void fillPropertySheet(PropertySheet& sheet) override;
  bool merge(const DataSet& other) override;
  Property* getProperty(unsigned id) const override;
  void getProperties(std::vector<Property*>& properties) const override;

  static void getFindProperties(FindProperties& list, AttributeResolver* resolver);

 private:
  LogicalGroup location_{"location", "Object"};
  AttachmentDataSet attachments_;
  NoteDataSet notes_;
  std::unique_ptr<GroupAttachmentDataSet> groups_;
};

}  // namespace zyndata
