// The attributes attached to an object, one member for each kind. It stands inside the data set of every positioned
// object; the object loads what it has, once it has switched off the kinds and faces that it cannot carry:
//
//   attachments.source.initAttachment(source, false);
//   attachments.surface.getModifiedMemberAttachment(face, attribute);
#pragma once

#include <initializer_list>
#include <span>

#include "data/AttachmentPropertyGroup.h"
#include "data/AttributeType.h"
#include "data/DataSet.h"
#include "data/FindProperties.h"
#include "data/SplitterProperty.h"

namespace zyndata {

class AttachmentDataSet : public Cloned<AttachmentDataSet, DataSet> {
 public:
  explicit AttachmentDataSet(AttributeResolver* resolver);
  ~AttachmentDataSet() override;

  AttachmentProperty material{*this, 1152, "materialAttachment", AttributeType::material};
  FaceAttachmentProperty surface{*this, 1153, "surfaceAttachment", AttributeType::surface};
  FaceAttachmentProperty surfaceExchange{*this, 1162, "surfaceExchangeAttachment", AttributeType::surfaceExchange};
  AttachmentProperty thermal{*this, 1171, "thermalAttachment", AttributeType::thermal};
  FaceAttachmentProperty radiation{*this, 1172, "radiationAttachment", AttributeType::radiation};
  GridConstraintProperty gridConstraint{*this, 1181};
  AttachmentProperty source{*this, 1186, "sourceAttachment", AttributeType::source};
  AttachmentProperty resistance{*this, 1187, "resistanceAttachment", AttributeType::resistance};
  FaceAttachmentProperty ambient{*this, 1188, "ambientAttachment", AttributeType::ambient};
  AttachmentProperty fluid{*this, 1197, "fluidAttachment", AttributeType::fluid};
  AttachmentProperty transient{*this, 1198, "transientAttachment", AttributeType::transient};
  AttachmentProperty occupancy{*this, 1199, "occupancyAttachment", AttributeType::occupancy};

  static std::span<const unsigned> getTypes();  // of its kinds

  // Whether the object has these kinds. At first it has material, surface, surface exchange, thermal, radiation and
  // grid constraint.
  void offer(bool on, std::initializer_list<unsigned> types);
  // The entry for the whole object; null for a kind that no geometry carries.
  AttachmentProperty* entryFor(unsigned type);
  AttachmentPropertyGroup* groupFor(unsigned type);  // null for a kind without faces or directions
  // The kind as a whole, valid where the object has it: its group, or its only entry.
  Property* settingFor(unsigned type);
  // Chooses an attribute of the project, in the entry of its kind.
  void setAttachment(const Interface::IProperty* attribute);
  // Of surface, surface exchange, radiation and ambient.
  bool hasDifferingFaceAttachments(unsigned type);

  // The faces that an object has, in the surface, surface-exchange and radiation groups. At first all but the slope.
  void disableFaceAttachments() { switchFaces({0, 1, 2, 3, 4, 5, 6}, {}); }
  void disableFirstFaceAttachments() { switchFaces({0, 1, 2, 3}, {}); }
  void configurePrismFaceAttachments() { switchFaces({0, 2}, {6}); }
  void configureTetFaceAttachments() { switchFaces({0, 2, 4}, {6}); }
  void enableSlopeFaceAttachments() { switchFaces({}, {6}); }

  void fillPropertySheet(PropertySheet& sheet) override;
  LogicalGroup& getAttachmentsGroup() { return attachments_; }  // for settings that others append after the layout

  static void appendFindProperties(FindProperties& list, AttributeResolver* resolver);

 private:
  void switchFaces(std::initializer_list<int> off, std::initializer_list<int> on);

  LogicalGroup attachments_{"attachments", "Object"};
  SplitterProperty splitter_;
};

}  // namespace zyndata
