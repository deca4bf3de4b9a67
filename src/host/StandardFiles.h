#pragma once

namespace host {

// Makes it safe to write to the standard files, whatever has become of them. Call this before anything
// else opens a file.
void secureStandardFiles();

}
