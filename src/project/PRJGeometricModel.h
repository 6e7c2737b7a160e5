// The root of the project's geometry: the "Root Assembly" with all that users make, and the "System" assembly with the
// domains in which it is solved, one for each analysis. What joins either of them is found by serial in the project's
// registry until it leaves. `GeometrySearch.h` has the searches.
#pragma once

#include <cstdint>
#include <memory>

#include "model/PRJAssembly.h"

class ObjectRegistry;
class PRJOverAll;

class PRJGeometricModel : public PRJEntity {
 public:
  enum class Roots { none, standard };

  // With the standard roots it has a domain of the running product.
  PRJGeometricModel(ObjectRegistry& objects, Roots roots);
  ~PRJGeometricModel() override;

  // Null while a project is being read.
  PRJAssembly* getRootAssembly() const { return root_.get(); }
  PRJAssembly* getSystemAssembly() const { return system_.get(); }

  // From records of assemblies. A new System assembly takes over the content of the old one; a new Root Assembly is
  // empty, and the old one is deleted.
  PRJAssembly& setRootAssembly(const ObjectRecord& record);
  PRJAssembly& replaceSystemAssembly(const ObjectRecord& record);

  // The domain of an analysis, made when there is none; 0: of the running product. Null without a System assembly.
  PRJOverAll* getDomain(uint32_t mask = 0);
  // Puts a new domain in the place of the one that has its mask, and gives the record its serial, name and mask. Null
  // without a System assembly.
  PRJOverAll* setDomain(ObjectRecord& record);

  void accept(ZYNVisitor& visitor) override;  // a visitor in traversal mode 3 sees the model alone

 private:
  PRJAssembly& enter(std::unique_ptr<PRJAssembly>& place, std::unique_ptr<PRJAssembly> assembly);

  ObjectRegistry& objects_;
  std::unique_ptr<PRJAssembly> root_, system_;
};
