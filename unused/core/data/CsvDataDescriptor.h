#pragma once

#include "game/core/data/CsvParser.h"
#include "unused/core/data/SerializableType.h"

#include <map>
#include <optional>

namespace DataParsing
{

// Column mapping of a CSV table: which column holds which field of which class.
class CsvDataDescriptor
{
public:
	// Header of the column that names each row's class.
	static constexpr const char* ItemTypeHeaderName = "itemType?";

	struct DataDescriptorItem
	{
		int ColumnIndex = 0;
		std::string HeaderName;
		const SerializableType* Type = nullptr; // nullptr for columns that only have a header
		const SerializableField* Field = nullptr;
	};

	// Takes the columns from an existing header, or starts without any.
	explicit CsvDataDescriptor(const CsvParser::Row& inHeaderRow = {});
	// For objects of one class.
	static CsvDataDescriptor CreateDescriptor(const SerializableType& inType, const CsvParser::Row& inHeaderRow = {});
	// For objects of several classes; each row names its class.
	static CsvDataDescriptor CreateDescriptor(const std::vector<const SerializableType*>& inTypes,
	                                          const CsvParser::Row& inHeaderRow = {});

	// Fields use the column of their name; missing columns are added at the end. Throws if a class of that name was
	// already added.
	void AddType(const SerializableType& inType);
	// Returns nullptr if no class of that name was added.
	const SerializableType* GetItemType(const std::string& inTypeValue) const;
	const CsvParser::Row& CreateCsvHeader();

	const std::vector<DataDescriptorItem>& Descriptor() const { return m_Descriptor; }
	// -1 if there is no such column.
	int ItemTypeColumn() const { return m_ItemTypeColumn; }
	void SetItemTypeColumn(int inColumn) { m_ItemTypeColumn = inColumn; }

private:
	void AddHeaderCell(std::string inName, int inColumn);

	std::vector<DataDescriptorItem> m_Descriptor;
	int m_ItemTypeColumn = -1;
	int m_TotalColumns = 0;
	std::optional<CsvParser::Row> m_CsvHeader;
	std::map<std::string, const SerializableType*> m_TypeDictionary;
	std::map<std::string, int> m_ColumnDictionary;
};

} // namespace DataParsing
