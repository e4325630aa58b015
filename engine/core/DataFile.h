#pragma once

#include "engine/core/Fields.h"

#include <functional>
#include <string>

namespace engine
{

// An XML file that holds one record: its top element is the record, whatever it is called. Resource types use it for
// files of their own.
class DataFile
{
public:
	// False, and one logged error with file and line, when something is wrong with it.
	template <class Record>
	static bool Read(const std::string& inFile, Record& outValue)
	{
		return ReadWith(inFile, [&outValue](const ValueSource& inSource) { ReadValue(inSource, outValue); });
	}

	// A resource that is such a record, stored as DATA/PATH + ending; none when it is missing or faulty.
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
