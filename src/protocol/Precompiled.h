#pragma once

#include "protocol/PacketType.h"
#include "protocol/WireReader.h"
#include "protocol/WireWriter.h"
