// An object outside the model: deleted by a command that may bring it back, or copied to be pasted. What hung on it and
// on its content is held by number, so that it does not count as used; what is gone when the object returns is left
// off. Attributes that a smart assembly keeps go on hanging there, since the project would not find them again.
#pragma once

#include <cstddef>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "project/Project.h"

// What hung on an object or on an attribute of its own, and is gone from the project.
struct LostAttachment {
  PRJEntity* holder;
  AttachKind kind;
  AttachFace face;
  std::string name;
};

// An attribute of the library or a group, by its number; null: it is not there.
PRJEntity* findThing(const Project& project, unsigned number);

// The attributes and groups of one entity, while they do not hang on it, and what it uses beside.
class HeldAttachments {
 public:
  HeldAttachments(PRJEntity& holder, const Project& project);  // takes them off
  void attachAgain(PRJEntity& holder, const Project& project, std::vector<LostAttachment>* lost = nullptr) const;
  bool empty() const { return all_.empty() && uses_.empty(); }

 private:
  struct Held {
    AttachKind kind;
    AttachFace face;
    unsigned entity;
    std::string name;
  };
  std::vector<Held> all_;
  std::vector<unsigned> uses_;  // in their order, 0 for one that the holder has kept; empty when it has kept all
};

class DetachedObject {
 public:
  DetachedObject() = default;
  DetachedObject(std::unique_ptr<PRJTransfObj> object, const Project& project);  // which stands nowhere
  DetachedObject clone() const;

  explicit operator bool() const { return object_ != nullptr; }
  PRJTransfObj& operator*() const { return *object_; }

  // With all that hung on it, but for what is lost.
  std::unique_ptr<PRJTransfObj> release(const Project& project, std::vector<LostAttachment>* lost = nullptr);

 private:
  std::unique_ptr<PRJTransfObj> object_;
  std::vector<std::pair<std::size_t, HeldAttachments>> attachments_;  // by the holder's place in the object
};

// Puts an object into a composite, under the name that it has. Rows count from 0; past the last child it is the last.
// Null: refused, and the object is still there.
PRJTransfObj* insertAtRow(PRJComposite& parent, std::size_t row, std::unique_ptr<PRJTransfObj>&& object);
