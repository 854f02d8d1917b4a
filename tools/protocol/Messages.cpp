/*
 * Prints the one header and the one source that cover all schema files together. Both start from
 * Packets, which sorts the messages marked as packets by their package, and each package then gets
 * its own namespace, events and two lists. PrintMessages declares the lists packets and received,
 * and PrintPacketTypes defines them through PrintList, so the names in both must agree.
 */
#include <map>
#include <string>
#include <vector>

#include "Generator.h"
#include "options.pb.h"

using google::protobuf::Descriptor;

namespace {

using Files = std::vector<const FileDescriptor*>;

// The packets of each package, which is to say of each server.
std::map<std::string, std::vector<const Descriptor*>> Packets(const Files& files) {
  // The map puts the packages in alphabetical order, whatever the order of the files; within a
  // package the messages keep the order of files and declarations. A package without packets has
  // no entry, so nothing is printed for it.
  std::map<std::string, std::vector<const Descriptor*>> packets;
  for (const FileDescriptor* const file : files) {
    for (int i = 0; i < file->message_type_count(); ++i) {
      const Descriptor* const message = file->message_type(i);
      if (message->options().GetExtension(packet)) packets[file->package()].push_back(message);
    }
  }
  return packets;
}

std::vector<const Descriptor*> Received(const std::vector<const Descriptor*>& packets) {
  std::vector<const Descriptor*> result;
  for (const Descriptor* const message : packets) {
    if (message->options().GetExtension(::received)) result.push_back(message);
  }
  return result;
}

std::string EventName(const Descriptor& message) {
  const std::string& name = message.options().GetExtension(event);
  // Without a name in the schema, a message Login gets the event _onLogin.
  return name.empty() ? "_on" + message.name() : name;
}

void PrintEvents(const std::vector<const Descriptor*>& packets, Printer& out) {
  out.Print(
      "\n// One event, of the kind that the receiver chooses, for every message that it handles.\n"
      "template <template <class Message> class Event>\n"
      "struct Events {\n");
  out.Indent();
  for (const Descriptor* const message : Received(packets)) {
    // As static inline members, the events can be defined in a header that many sources include
    // and still be one object for each message and kind of Event.
    out.Print("static inline Event<$message$> $event$;\n", "message", message->name(), "event",
              EventName(*message));
  }
  out.Outdent();
  out.Print("};\n");
}

void PrintList(const std::string& package, const std::string& name,
               const std::vector<const Descriptor*>& messages, Printer& out) {
  const std::map<std::string, std::string> words{{"package", package}, {"name", name}};
  // For the package Server and the name packets, this begins the array kServer_packets, from which
  // Server::packets is then made. Its elements are pointers to the TypeOf functions, not their
  // results.
  out.Print(words, "\nstatic const PacketType& (*const k$package$_$name$[])() = {\n");
  for (const Descriptor* const message : messages) {
    out.Print("    TypeOf<$package$::$name$>,\n", "package", package, "name", message->name());
  }
  out.Print(words, "};\nconst PacketTypes $package$::$name$ = k$package$_$name$;\n");
}

}  // namespace

void PrintMessages(const Files& files, Printer& out) {
  out.Print(
      "// Generated from the whole schema.\n"
      "#pragma once\n\n"
      "#include <span>\n\n"
      "#include \"protocol/PacketType.h\"\n");
  for (const auto& [package, packets] : Packets(files)) {
    out.Print("\nnamespace $package$ {\n\n", "package", package);
    for (const Descriptor* const message : packets) {
      // A declaration is enough here, so Messages.h needn't include the headers of the single
      // schema files.
      out.Print("struct $name$;\n", "name", message->name());
    }
    out.Print(
        "\n// Every message that has a packet id, and those that the client handles.\n"
        "extern const PacketTypes packets, received;\n");
    PrintEvents(packets, out);
    out.Print("\n}  // namespace $package$\n", "package", package);
  }
}

void PrintPacketTypes(const Files& files, Printer& out) {
  out.Print("// Generated from the whole schema.\n#include \"protocol/Messages.h\"\n");
  for (const auto& [package, packets] : Packets(files)) {
    PrintList(package, "packets", packets, out);
    PrintList(package, "received", Received(packets), out);
  }
}
