/*
 * Joins the application's version with the build code that CrashReporter asks of its plug-in and
 * caches.
 */
#include "diagnostics/ApplicationUtils.h"

#include "diagnostics/CrashReporter.h"
#include "engine/platform/Application.h"

std::string ApplicationUtils::Version() { return Application::version; }

std::string ApplicationUtils::BuildCode() { return CrashReporter::GetAppBuildCode(); }

std::string ApplicationUtils::BuildVersionAndCode() { return Version() + " (" + BuildCode() + ")"; }
