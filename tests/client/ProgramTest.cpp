// The program as a player starts it.
#include <gtest/gtest.h>
#include <sys/wait.h>

#include <array>
#include <cstdio>
#include <filesystem>
#include <fstream>

namespace {

// The exit code of one run, and its standard output and error output in one string.
struct Outcome {
  int code;
  std::string text;
};

// Runs the client through the shell. `environment` stands before the command, so its variables
// hold for this run alone. The dummy SDL drivers make it independent of a screen and a sound
// device. CLIENT has to be a string literal, as it is joined to its neighbours.
Outcome Start(const std::string& arguments, const std::string& environment = "") {
  std::string command = environment + " SDL_VIDEODRIVER=dummy SDL_AUDIODRIVER=dummy '" CLIENT "' " +
                        arguments + " 2>&1";
  FILE* pipe = popen(command.c_str(), "r");
  std::string text;
  std::array<char, 4096> part;
  // Reads until the program closes its output. Only then does pclose collect the exit status, so a
  // long output can't block the program on a full pipe.
  while (std::size_t size = fread(part.data(), 1, part.size(), pipe))
    text.append(part.data(), size);
  return {WEXITSTATUS(pclose(pipe)), text};
}

/// What the device's plug-ins heard.
std::string Told() {
  // The path lies in the data folder that the tests pass as --data. If the file is missing, the
  // result is an empty string.
  std::ifstream file(testing::TempDir() + "program/outside_services.txt");
  return {std::istreambuf_iterator<char>(file), {}};
}

TEST(Program, SaysWhatIsWrongAndEnds) {
  // Begins with a space because it is appended to other arguments.
  std::string data = " --data " + testing::TempDir() + "program";
  struct Case {
    // `text` need only occur somewhere in the output. For "--size 0x9" the width 0 is below the
    // allowed 1, so the message names "0" and not the whole size.
    std::string arguments, text;
  } cases[] = {
      {"--colour", "There is no option \"--colour\". --help lists them.\n"},
      {"--size 0x9", "--size needs a number from 1 to 16384, not \"0\".\n"},
      {"--after", "--after needs a value.\n"},
      {"--content /nowhere" + data, "There is no content folder \"/nowhere\""},
      {"--content '" CONTENT_FOLDER "' --scene nothing" + data, "nothing.json: can't be read"},
      {"--content '" CONTENT_FOLDER "' --after 0.1 --page s_dialog_general_info --screenshot " +
           testing::TempDir() + "page.png" + data,
       "nobody has entered the game"},
  };
  for (const auto& [arguments, text] : cases) {
    Outcome outcome = Start(arguments);
    EXPECT_NE(outcome.code, 0) << arguments;
    EXPECT_NE(outcome.text.find(text), std::string::npos) << outcome.text;
  }
  // Asking for help is no mistake, so it ends with code 0.
  EXPECT_EQ(Start("--help").code, 0);
}

TEST(Program, WritesAGalleryOfWhatItIsAskedFor) {
  const std::filesystem::path folder = testing::TempDir() + "gallery";
  Outcome outcome = Start("--content '" CONTENT_FOLDER "' --data " + testing::TempDir() +
                          "program --gallery " + folder.string() + " example_question");
  EXPECT_EQ(outcome.code, 0) << outcome.text;
  // One name yields a picture for each of two screen shapes, plus a sheet.
  for (const char* file : {"example_question-16x9.png", "example_question-4x3.png", "sheet.png"}) {
    EXPECT_TRUE(std::filesystem::exists(folder / file)) << file;
  }
  // Pictures left behind would let a later run pass without writing its own.
  std::filesystem::remove_all(folder);
}

TEST(Program, WritesAScreenshotOfTheContentPackedOrNot) {
  std::string file = testing::TempDir() + "screenshot.png";
  // The same content is started from a plain folder and from its packed form, and both must give
  // the same results.
  for (const char* content : {CONTENT_FOLDER, PACKED_CONTENT}) {
    Outcome outcome =
        Start(std::string("--content '") + content + "' --size 320x180 --after 0.1 --data " +
              testing::TempDir() + "program --screenshot " + file);
    EXPECT_EQ(outcome.code, 0) << outcome.text;
    double runs = 0, shows = 0;
    const char* stages = "Start: ProgramRuns after %lf s\nStart: FirstPicture after %lf s\n";
    // sscanf doesn't search: it gives 2 only if the output begins with these stages in this order.
    EXPECT_EQ(std::sscanf(outcome.text.c_str(), stages, &runs, &shows), 2) << outcome.text;
    EXPECT_LT(runs, shows);
    // An empty picture of 320x180 would compress to far less than 10,000 bytes.
    EXPECT_GT(std::filesystem::file_size(file), 10'000u);
    EXPECT_NE(Told().find("SendEvent(boot "), std::string::npos);
    // The comma is part of the search, so a build code such as 12 isn't mistaken for 1.
    EXPECT_EQ(Told().find("buildCode: 1,"), std::string::npos)
        << "which sources was it built from?";
    // The second round must not find the picture of the first.
    std::filesystem::remove(file);
  }
}

TEST(Program, WritesWithWhateverFontThereIs) {
  std::string folder = testing::TempDir() + "program";
  // The font settings are written before the client runs, so the folder can't be left for it to
  // create.
  std::filesystem::create_directories(folder);
  struct Case {
    std::string fonts;
    int code;
    std::string text;
  };
  // The first case needs that font folder on the machine: the wanted font is missing there, and
  // another takes its place. The second has no font at all and ends with code 1.
  for (const Case& c :
       {Case{"/usr/share/fonts/truetype/wqy", 0, "no font NotoSerif-Regular: wqy-microhei"},
        {"/nowhere", 1, "There is no font on this machine"}}) {
    // The stream is a temporary, so the file is written and closed at the end of this statement,
    // before the client reads it.
    std::ofstream(folder + "/fonts.conf") << "<fontconfig><dir>" << c.fonts << "</dir><cachedir>"
                                          << folder << "/fonts</cachedir></fontconfig>";
    Outcome outcome = Start("--content '" CONTENT_FOLDER "' --after 0.1 --data " + folder +
                                " --screenshot " + folder + "/fonts.png",
                            "FONTCONFIG_FILE=" + folder + "/fonts.conf");
    EXPECT_EQ(outcome.code, c.code) << outcome.text;
    EXPECT_NE(outcome.text.find(c.text), std::string::npos) << outcome.text;
    // Even the run that fails must explain itself without logging an "Error".
    EXPECT_EQ(outcome.text.find("Error"), std::string::npos) << outcome.text;
  }
}

}  // namespace
