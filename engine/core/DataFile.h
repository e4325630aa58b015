#pragma once

#include "engine/core/Fields.h"

#include <functional>
#include <string>

namespace engine
{

// Loads an XML file that contains one record. The name of the top element does not matter. For resource types with
// their own files.
class DataFile
{
public:
	// Returns false and logs an error with file and line if the file is missing or faulty.
	template <class Record>
	static bool Read(const std::string& inFile, Record& outValue)
	{
		return ReadWith(inFile, [&outValue](const ValueSource& inSource) { ReadValue(inSource, outValue); });
	}

	// Loads the record in DATA/PATH + ending. Returns nullptr if it is missing or faulty.
	template <class Record>
	static std::shared_ptr<Record> Load(const std::string& inPath, std::string_view inEnding)
	{
		const std::optional<std::string> file = Resources::FindFile(inPath, {inEnding});
		auto record = std::make_shared<Record>();
		return file && Read(*file, *record) ? record : nullptr;
	}

private:
	static bool ReadWith(const std::string& inFile, const std::function<void(const ValueSource&)>& inRead);
};

} // namespace engine
