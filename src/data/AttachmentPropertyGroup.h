// An attachment that an object has as a whole or on each of its faces or grid directions: one entry for the whole
// object, the selector, and one for each part. The selector follows the parts: it shows what all hold, or is mixed.
#pragma once

#include <cstddef>
#include <span>
#include <string_view>

#include "data/AttachmentProperty.h"
#include "data/PropertyGroup.h"

namespace zyndata {

// Members count from 0; what names no member changes nothing and answers false.
class AttachmentPropertyGroup : public SelectorGroup<TopLevelAttachmentProperty, AttachmentProperty> {
 public:
  AttachmentPropertyGroup(DataSet& owner, unsigned id, std::string_view name, unsigned type,
                          std::span<const std::string_view> memberNames);

  // The whole object.
  TopLevelAttachmentProperty& getAttachmentProperty() { return selector; }
  void setAttachment(const Interface::IProperty* attribute) { selector.setAttachment(attribute, false); }
  bool getModifiedAttachment(Interface::IProperty*& attribute) const;

  // One face or direction.
  void reloadMemberAttachment(std::size_t member, const Interface::IProperty* attribute, bool inherited);
  void setMemberAttachment(std::size_t member, const Interface::IProperty* attribute);
  bool getModifiedMemberAttachment(std::size_t member, Interface::IProperty*& attribute) const;
  void markMemberModified(std::size_t member);
  bool isMemberValid(std::size_t member) const;

  // All valid members.
  void updateFromMembers(bool keepInherited);  // after the members were loaded
  bool getCommonMemberAttachment(Interface::IProperty*& attribute, bool& inherited) const;
  void reloadAllAttachments(const Interface::IProperty* attribute, bool inherited);
  bool hasAttribute(const Interface::IProperty* attribute) const;  // null: whether nothing is attached anywhere
  void setMembersInherited(bool inherited);                        // the others too

 private:
  const AttachmentProperty* firstValid() const;
  bool membersAgree() const;
};

// One entry for each face: x high, x low, y high, y low, z high, z low and the slope, the model's faces 1 to 7.
class FaceAttachmentProperty : public AttachmentPropertyGroup {
 public:
  FaceAttachmentProperty(DataSet& owner, unsigned id, std::string_view name, unsigned type);
  static std::span<const std::string_view> getFaceKeys(unsigned type);
};

// One entry for each grid direction x, y, z.
class GridConstraintProperty : public AttachmentPropertyGroup {
 public:
  GridConstraintProperty(DataSet& owner, unsigned id);
  static std::span<const std::string_view> getDirectionKeys();
};

}  // namespace zyndata
