#include <cstdlib>
#include <iostream>

#include "tools/bundles/BundlePacker.h"

// pack-bundles <content folder> <folder for "host" and "application">
int main(int count, char** arguments) {
  if (count != 3) {
    std::cerr << "Usage: pack-bundles CONTENT OUTPUT\n";
    return 2;
  }
  try {
    std::filesystem::path output = arguments[2];
    std::filesystem::remove_all(output);
    BundlePacker packer(arguments[1]);
    packer.WriteHost(output / "host");
    packer.WriteApplication(output / "application");
    return EXIT_SUCCESS;
  } catch (const std::exception& error) {
    std::cerr << error.what() << "\n";
    return EXIT_FAILURE;
  }
}
