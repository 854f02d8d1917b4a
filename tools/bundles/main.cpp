/*
 * Packs the given content folders once and writes the result twice, as "host" and as
 * "application", into a freshly emptied output folder.
 */
#include <cstdlib>
#include <iostream>

#include "tools/bundles/BundlePacker.h"

// pack-bundles <folder for "host" and "application"> <content folders>
int main(int count, char** arguments) {
  if (count < 3) {
    std::cerr << "Usage: pack-bundles OUTPUT CONTENT...\n";
    return 2;
  }
  try {
    std::filesystem::path output = arguments[1];
    // Bundles of an earlier run would otherwise linger. The content is read only afterwards, so no
    // content folder may lie inside the output.
    std::filesystem::remove_all(output);
    BundlePacker packer(std::vector<std::filesystem::path>(arguments + 2, arguments + count));
    packer.WriteHost(output / "host");
    packer.WriteApplication(output / "application");
    return EXIT_SUCCESS;
  } catch (const std::exception& error) {
    std::cerr << error.what() << "\n";
    return EXIT_FAILURE;
  }
}
