#pragma once

#include <functional>
#include <string>

namespace DataParsing
{
class DataNode;
}

// Hands the custom data of a catalogue's item to the reader, which may throw. Nothing is read when there are none; a
// fault is logged, and what was read before it stays.
void ReadCustomData(const std::string& inCustomData, const std::function<void(const DataParsing::DataNode&)>& inRead);
