/*
 * Carries a bookmark's id and name, compared by value.
 */
#pragma once

#include <string>

/// For s_dialog_rename_bookmark.
struct RenameBookmarkDialogParameters {
  std::string bookmarkId, bookmarkName;
  bool operator==(const RenameBookmarkDialogParameters&) const = default;
};
