/*
 * Turns the words of the command line into Options, in one pass from left to right. An option that
 * needs a value takes the next word, whatever it looks like, and moves the index past it. The
 * helpers check numbers and throw with a sentence that names the option. A repeated option
 * replaces its earlier value, but scenes add up.
 */
#include "client/Options.h"

#include <charconv>
#include <cstdlib>

const char* const Options::kHelp = R"(Usage: ./run [options]

  --scene NAME        a scene to open first; several stand beside each other
  --page NAME         a page to open once the game is entered: s_dialog_...
  --screenshot FILE   write what is on screen to a PNG file and end
  --gallery FOLDER    write pictures of all pages and examples, or of those whose names begin
                      with one of the further words, and end
  --after SECONDS     game time before the screenshot (1)
  --size WIDTHxHEIGHT size of the window (1280x720)
  --unseen            run without a window
  --content FOLDER    where scenes, pictures and texts lie
  --data FOLDER       where preferences and saved games lie
  --new-player        begin as somebody whom the local world does not know yet
  --two-worlds        the local world has another one beside it, to choose from
  --help              this text
)";

namespace {

// The whole text has to be the number: 12px, an empty text, 0 and 16385 are all refused. What does
// not fit into an int comes back as an error from from_chars.
int Number(std::string_view text, const std::string& option) {
  int number = 0;
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (error != std::errc() || end != text.data() + text.size() || number < 1 || number > 16384) {
    throw std::invalid_argument(option + " needs a number from 1 to 16384, not \"" +
                                std::string(text) + "\".");
  }
  return number;
}

void ReadSize(const std::string& text, Options& options) {
  // The first x divides, so 1280x720 gives 1280 and 720. In 1x2x3 the second part is 2x3, which
  // Number refuses.
  std::size_t x = text.find('x');
  if (x == text.npos) {
    throw std::invalid_argument("--size needs a width and a height, such as 1280x720.");
  }
  options.width = Number(std::string_view(text).substr(0, x), "--size");
  options.height = Number(std::string_view(text).substr(x + 1), "--size");
}

double Seconds(const std::string& text) {
  char* end = nullptr;
  double seconds = std::strtod(text.c_str(), &end);
  // Written as a negation to refuse NaN too, which strtod can read and for which seconds < 0 would
  // be false.
  if (text.empty() || *end || !(seconds >= 0) || seconds > 3600) {
    throw std::invalid_argument("--after needs seconds from 0 to 3600, not \"" + text + "\".");
  }
  return seconds;
}

}  // namespace

Options Options::Parse(const std::vector<std::string>& arguments) {
  Options options;
  for (std::size_t i = 0; i < arguments.size(); ++i) {
    const std::string& name = arguments[i];
    // Moves the index on with each call, so a branch may call it only once. The result refers into
    // arguments.
    auto value = [&]() -> const std::string& {
      if (i + 1 == arguments.size()) throw std::invalid_argument(name + " needs a value.");
      return arguments[++i];
    };
    if (name == "--help") {
      // Reading goes on, so a mistake in a later word still throws.
      options.help = true;
    } else if (name == "--new-player" || name == "--two-worlds") {
      // These are for the local world, which reads the same line.
    } else if (name == "--unseen") {
      options.unseen = true;
    } else if (name == "--scene") {
      options.scenes.push_back(value());
    } else if (name == "--page") {
      options.page = value();
    } else if (name == "--content") {
      options.content = value();
    } else if (name == "--data") {
      options.data = value();
    } else if (name == "--screenshot") {
      options.screenshot = value();
    } else if (name == "--gallery") {
      options.gallery = value();
    } else if (name == "--after") {
      options.after = Seconds(value());
    } else if (name == "--size") {
      ReadSize(value(), options);
    } else if (!options.gallery.empty() && !name.starts_with("-")) {
      // Words without a dash count only after --gallery; before it they are refused as unknown
      // options.
      options.shown.push_back(name);
    } else {
      throw std::invalid_argument("There is no option \"" + name + "\". --help lists them.");
    }
  }
  return options;
}
