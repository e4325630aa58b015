#pragma once

#include "engine/core/Fields.h"

#include <functional>
#include <string>

namespace engine
{

// An XML file that holds one record: its top element is the record, whatever it is called. Resource types use it for
// files of their own; find the file with Resources::FindFile.
class DataFile
{
public:
	// False, and one logged error with file and line, when something is wrong with it.
	template <class Record>
	static bool Read(const std::string& inFile, Record& outValue)
	{
		return ReadWith(inFile, [&outValue](const ValueSource& inSource) { ReadValue(inSource, outValue); });
	}

private:
	static bool ReadWith(const std::string& inFile, const std::function<void(const ValueSource&)>& inRead);
};

} // namespace engine
