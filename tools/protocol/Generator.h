#pragma once

#include <google/protobuf/descriptor.h>
#include <google/protobuf/io/printer.h>

#include <vector>

using google::protobuf::FileDescriptor;
using google::protobuf::io::Printer;

// The structs of one schema file.
void PrintHeader(const FileDescriptor& file, Printer& out);
// How they are read and written.
void PrintSource(const FileDescriptor& file, Printer& out);

// The messages of all files: declarations, the packet ids of each server, the events of those that
// the client handles.
void PrintMessages(const std::vector<const FileDescriptor*>& files, Printer& out);
void PrintPacketTypes(const std::vector<const FileDescriptor*>& files, Printer& out);
