/*
 * Lists the kinds of data by name, each with the function that makes it, and leaves the command
 * line and exit code to `runProgram`.
 */
#include "datamaker/Program.h"

int main(int argc, char** argv)
{
    static constexpr datamaker::Kind kinds[] = {
        {"pictures", datamaker::makePictures},
        {"letters", datamaker::makeLetters},
        {"strings", datamaker::makeStrings},
        {"sounds", datamaker::makeSounds},
        {"scripts", datamaker::makeScripts},
        {"music", datamaker::makeMusic},
        {"contactsheets", datamaker::makeContactSheets},
    };
    return datamaker::runProgram(kinds, argc, argv);
}
