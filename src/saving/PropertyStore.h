#pragma once

#include "engine/values/Event.h"
#include "engine/values/Global.h"
#include "saving/PropertyList.h"

/// Keeps settings and other small things on the device, in the save file and a backup of it.
///
/// A feature registers two handlers: one that writes its values into the list, for every save, and
/// one that reads them back. They are forgotten together with their owner. A call that comes from
/// within a handler does nothing. A handler that throws costs nobody else's values; where it was to
/// read, the owner's stored values stay as they are until they can be read.
class PropertyStore {
 public:
  using SaveHandler = Callback<void(PropertyList&)>;
  /// Hears whether there was no file to read; absent values keep their defaults either way.
  using LoadHandler = Callback<void(const PropertyList&, bool isNewFile)>;

  static void AddSaveHandler(SaveHandler handler);
  /// Calls it at once, for what is loaded already, and after every load.
  static void AddLoadHandler(LoadHandler handler);

  /// As of the last save or load.
  static const PropertyList& Stored();

  /// Gathers all values and writes them. When it fails, the files stay as they were.
  static void Save();
  /// Nothing can be saved, for the player to hear: after the first save that fails, and again only
  /// when one has worked since.
  static Global<Event<>> SavingFailed;
  /// Once at the start of the program.
  static void Load();
  /// Forgets all values; the files keep them until the next save.
  static void Reset();
};
