#pragma once

#include <functional>
#include <string>

namespace DataParsing
{
class DataNode;
}

// Parses the JSON custom data of a catalogue item and passes them to `inRead`, which may throw. Does nothing without
// data. Errors are logged, and what was read before them stays.
void ReadCustomData(const std::string& inCustomData, const std::function<void(const DataParsing::DataNode&)>& inRead);
