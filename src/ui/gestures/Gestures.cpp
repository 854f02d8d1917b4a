/*
 * Defines the events through which the recognisers reach their listeners. Both drag events pass
 * the gesture without const, because listeners answer in its `used` and `carries`.
 */
#include "ui/gestures/Gestures.h"

Global<Event<const TouchGesture&>> Gestures::Taps, Gestures::Holds, Gestures::Touches;
Global<Event<DragGesture&>> Gestures::Drags;
Global<Event<const ReleaseGesture&>> Gestures::Releases;
Global<Event<const SwipeGesture&>> Gestures::Swipes;
Global<Event<const PinchGesture&>> Gestures::PinchStarts, Gestures::Pinches, Gestures::PinchEnds;
Global<Event<const TouchGesture&>> Gestures::Taps3D, Gestures::Holds3D, Gestures::Touches3D;
Global<Event<DragGesture&>> Gestures::Drags3D;
