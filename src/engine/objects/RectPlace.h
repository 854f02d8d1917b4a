#pragma once

class ContentValue;
class RectTransform;

/// Places a rectangle as a content file tells it: by its distances from the parent's edges, its
/// size, or the fields of RectTransform. docs/architecture.md shows the form.
void PlaceRect(RectTransform& rect, const ContentValue& value);
