// Names that tell siblings apart by a number behind a colon: "Block", "Block:1", "Block:2". A composite gives its new
// children such names only where a program has switched that on; else they keep the names with which they come.
#pragma once

#include <string_view>

#include "base/OwnedList.h"

class PRJEntity;
class PRJTransfObj;

// A name as "Block:12": what stands before the number, and the number; -1 and the whole name when there is none.
struct NumberedName {
  std::string_view base;
  int number = -1;
};
NumberedName splitNameIndex(std::string_view name);

// Removes the character from the start (mode 0), the end (1) or both (2). A text of nothing else stays as it is.
std::string_view trimString(std::string_view text, int mode, char character);

// A base of PRJComposite, without data of its own.
class ChildNaming {
 public:
  using Children = OwnedList<PRJTransfObj>;

  // Names of new children are made unique among their siblings while this is on, for the whole process.
  static void setUniqueChildNaming();
  static void clearUniqueChildNaming();
  static bool isUniqueChildNaming();
  class KeepNames {  // off while it lives: for whoever puts copies or removed objects into place
   public:
    KeepNames();
    KeepNames(const KeepNames&) = delete;
    KeepNames& operator=(const KeepNames&) = delete;
    ~KeepNames();

   private:
    const bool before_;
  };

  // Gives the child the first free number where a sibling has its name.
  static void makeChildNameUnique(PRJTransfObj& child, const Children& siblings);
  // One above the highest number of that name; 0 when nobody has the name.
  static int nextFreeNameIndex(const PRJTransfObj& child, const Children& siblings);
  static bool applyNameIndex(PRJEntity& entity, int number);  // whether the name had to be cut

 protected:
  ~ChildNaming() = default;
};
