// The settings of a source cuboid: beside its place, the side of a plate that the source acts on, and its control.
#pragma once

#include "datasets/EditHints.h"
#include "datasets/LocationDataSet.h"
#include "datasets/PerforatedPlateEnums.h"

namespace zyndata {

class SourceCuboidDataSet : public Cloned<SourceCuboidDataSet, LocationDataSet>, public EditHints {
 public:
  explicit SourceCuboidDataSet(AttributeResolver* resolver);
  ~SourceCuboidDataSet() override;

  SourceSideEnum applySourceTo{*this, 147, "applySourceTo"};
  AttachmentProperty control{*this, 148, "controlAttachment", AttributeType::control};  // shown by the controller

  void updateVisibility() override { applySourceTo.setVisible(collapse.value != 0); }  // only a plate has sides
  void fillPropertySheet(PropertySheet& sheet) override;  // the side follows the attachments

  bool hasPeople = false;  // whether or not the product offers them
  std::string_view hintFor(const Property& setting) const override;

  static void appendFindProperties(FindProperties& list);
};

}  // namespace zyndata
