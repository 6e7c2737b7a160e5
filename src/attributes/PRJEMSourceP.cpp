#include "attributes/PRJEMSourceP.h"

#include "attributes/NameResolver.h"
#include "base/NearlyEqual.h"
#include "records/RecordText.h"

namespace {

NameResolver* resolverFor(const EMSourceAttributeRecord& source) {
  return source.referenceMode == 1 ? NameResolver::installed() : nullptr;
}

}  // namespace

PRJEMSourceP::PRJEMSourceP(const EMSourceAttributeRecord& record, PRJTransientP* transient)
    : VaryingAttribute(record, transient) {
  setReferenceName({record.referenceName, sizeof record.referenceName});
}

void PRJEMSourceP::setFromRecord(const EMSourceAttributeRecord& record, PRJTransientP* transient) {
  VaryingAttribute::setFromRecord(record, transient);
  setReferenceName({record.referenceName, sizeof record.referenceName});
}

void PRJEMSourceP::setReferenceName(std::string_view name) { putText(data.referenceName, name); }

bool PRJEMSourceP::isEqual(const PRJEMSourceP& other) const {
  const EMSourceAttributeRecord &a = data, &b = other.data;
  return a.sourceKind == b.sourceKind && nearlyEqual(a.sourceValue, b.sourceValue) &&
         a.referenceMode == b.referenceMode && getReferenceName() == other.getReferenceName() && variesAlike(other);
}

uint64_t PRJEMSourceP::queryName() const {
  return NameResolver::installed() ? NameResolver::installed()->query(getReferenceName()) : 0;
}

uint64_t PRJEMSourceP::queryNameAlt() const {
  return NameResolver::installed() ? NameResolver::installed()->queryAlternative(getReferenceName()) : 0;
}

int64_t PRJEMSourceP::queryNameValues(uint64_t& a, uint64_t& b, uint64_t& c) const {
  a = b = c = 0;
  NameResolver* const resolver = resolverFor(data);
  return resolver ? resolver->queryValues(getReferenceName(), a, b, c) : 0;
}

bool PRJEMSourceP::updateName() {
  NameResolver* const resolver = resolverFor(data);
  if (!resolver) return false;
  std::string name = getReferenceName();
  const bool answer = resolver->updateName(name);
  setReferenceName(name);
  return answer;
}
