#pragma once

#include "unused/core/data/CsvDataDescriptor.h"

namespace DataParsing
{

// Converts lists of objects to CSV tables and back: a header row, then a row per object with a column per field. With
// objects of several classes, one column names each row's class. Without a descriptor, a suitable one is created.
class CsvSerializer
{
public:
	using DelimiterType = CsvParser::DelimiterType;

	template <class T>
	static std::string SerializeData(const std::vector<T>& inData, CsvDataDescriptor* inDescriptor = nullptr,
	                                 DelimiterType inDelimiter = DelimiterType::Comma)
	{
		std::vector<SerializableObject> objects;
		for (const T& item : inData)
		{
			objects.push_back(SerializableObject::Of(item));
		}
		CsvDataDescriptor own = CsvDataDescriptor::CreateDescriptor(SerializableType::Of<T>());
		return SerializeData(objects, inDescriptor != nullptr ? inDescriptor : &own, inDelimiter);
	}
	static std::string SerializeData(const std::vector<SerializableObject>& inData,
	                                 CsvDataDescriptor* inDescriptor = nullptr,
	                                 DelimiterType inDelimiter = DelimiterType::Comma);
	static CsvParser::Row Serialize(const SerializableObject& inItem, const CsvDataDescriptor& inDescriptor);

	template <class T>
	static std::vector<T> DeserializeData(const std::vector<CsvParser::Row>& inParsedCsv,
	                                      const CsvDataDescriptor* inDescriptor = nullptr, int inHeaderRow = 0)
	{
		std::vector<T> data;
		for (const SerializableObject& object :
		     DeserializeRows(SerializableType::Of<T>(), inParsedCsv, inDescriptor, inHeaderRow))
		{
			data.push_back(std::move(*object.As<T>()));
		}
		return data;
	}
	template <class T>
	static std::vector<T> DeserializeData(std::string_view inCsvString, const CsvDataDescriptor* inDescriptor = nullptr,
	                                      int inHeaderRow = 0, DelimiterType inDelimiter = DelimiterType::Auto)
	{
		return DeserializeData<T>(CsvParser::ParseString(inCsvString, inDelimiter), inDescriptor, inHeaderRow);
	}
	// Without a descriptor, `inCustomTypes` are the classes that rows may name. Rows of other classes are skipped.
	static std::vector<SerializableObject>
	DeserializeData(const std::vector<CsvParser::Row>& inParsedCsv, const CsvDataDescriptor* inDescriptor,
	                int inHeaderRow = 0, const std::vector<const SerializableType*>& inCustomTypes = {});
	static std::vector<SerializableObject>
	DeserializeData(std::string_view inCsvString, const CsvDataDescriptor* inDescriptor, int inHeaderRow = 0,
	                DelimiterType inDelimiter = DelimiterType::Auto,
	                const std::vector<const SerializableType*>& inCustomTypes = {});
	static void Deserialize(const SerializableObject& outObject, const CsvParser::Row& inDataRow,
	                        const CsvDataDescriptor& inDescriptor);

	// Lists are not supported: GetValue returns an empty text for them, SetValue leaves them unchanged, and both log
	// it.
	static std::string GetValue(const SerializableObject& inObject, const SerializableField& inField);
	static void SetValue(const SerializableObject& outObject, const SerializableField& inField,
	                     const std::string& inValue);

private:
	static std::vector<SerializableObject> DeserializeRows(const SerializableType& inType,
	                                                       const std::vector<CsvParser::Row>& inParsedCsv,
	                                                       const CsvDataDescriptor* inDescriptor, int inHeaderRow);
};

} // namespace DataParsing
