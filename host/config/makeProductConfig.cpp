// makeProductConfig TEXT PRODUCT: turns a text file of product settings into the form that the library reads.

#include <iostream>

#include "files/CompositeFile.h"

int main(int count, char** arguments) {
  if (count != 3) {
    std::cerr << "makeProductConfig TEXT PRODUCT\n";
    return 2;
  }
  const CompositeFile product = readCompositeFile(arguments[1], CompositeForm::text);
  if (!product.ok || product.damaged || !product.root) {
    std::cerr << arguments[1] << " cannot be understood.\n";
    return 1;
  }
  if (!writeCompositeFile(product.root.get(), arguments[2], CompositeForm::binary)) {
    std::cerr << arguments[2] << " cannot be written.\n";
    return 1;
  }
}
