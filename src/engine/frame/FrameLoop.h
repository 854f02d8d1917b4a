#pragma once

/// One frame of the whole engine.
class FrameLoop {
 public:
  static void Step(double realSeconds);
};

/// Ends every scene and puts all process-wide state back to its beginning, for the next test.
void ResetProcess();
