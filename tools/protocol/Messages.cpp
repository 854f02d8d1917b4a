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
  std::map<std::string, std::vector<const Descriptor*>> packets;
  for (const FileDescriptor* const file : files) {
    for (int i = 0; i < file->message_type_count(); ++i) {
      const Descriptor* const message = file->message_type(i);
      if (message->options().GetExtension(packet)) packets[file->package()].push_back(message);
    }
  }
  return packets;
}

std::string EventName(const Descriptor& message) {
  const std::string& name = message.options().GetExtension(event);
  return name.empty() ? "_on" + message.name() : name;
}

void PrintEvents(const std::vector<const Descriptor*>& packets, Printer& out) {
  std::vector<const Descriptor*> received;
  for (const Descriptor* const message : packets) {
    if (message->options().GetExtension(::received)) received.push_back(message);
  }
  out.Print(
      "\n// One event, of the kind that the receiver chooses, for every message that it handles.\n"
      "template <template <class Message> class Event>\n"
      "struct Events {\n");
  out.Indent();
  for (const Descriptor* const message : received) {
    out.Print("static inline Event<$message$> $event$;\n", "message", message->name(), "event",
              EventName(*message));
  }
  out.Print(
      "\n// Calls visit.operator()<Message>(event) for each.\n"
      "template <class Visit>\n"
      "static void ForEach(Visit&& visit) {\n");
  for (const Descriptor* const message : received) {
    out.Print("  visit.template operator()<$message$>($event$);\n", "message", message->name(),
              "event", EventName(*message));
  }
  out.Outdent();
  out.Print("  }\n};\n");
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
      out.Print("struct $name$;\n", "name", message->name());
    }
    out.Print("\n// Every message that has a packet id.\nextern const PacketTypes packets;\n");
    PrintEvents(packets, out);
    out.Print("\n}  // namespace $package$\n", "package", package);
  }
}

void PrintPacketTypes(const Files& files, Printer& out) {
  out.Print("// Generated from the whole schema.\n#include \"protocol/Messages.h\"\n");
  for (const auto& [package, packets] : Packets(files)) {
    out.Print("\nstatic const PacketType& (*const k$package$Packets[])() = {\n", "package",
              package);
    for (const Descriptor* const message : packets) {
      out.Print("    TypeOf<$package$::$name$>,\n", "package", package, "name", message->name());
    }
    out.Print("};\nconst PacketTypes $package$::packets = k$package$Packets;\n", "package",
              package);
  }
}
