#pragma once

#include "game/core/data/CsvParser.h"
#include "game/core/data/SerializableType.h"

#include <map>
#include <optional>

namespace DataParsing
{

// Which column of a table holds which field of which class.
class CsvDataDescriptor
{
public:
	// Heads the column that names each row's class.
	static constexpr const char* ItemTypeHeaderName = "itemType?";

	struct DataDescriptorItem
	{
		int ColumnIndex = 0;
		std::string HeaderName;
		const SerializableType* Type = nullptr; // none for what only the header names
		const SerializableField* Field = nullptr;
	};

	// The columns of a header that somebody else wrote, or none.
	explicit CsvDataDescriptor(const CsvParser::Row& inHeaderRow = {});
	// For objects of one class.
	static CsvDataDescriptor CreateDescriptor(const SerializableType& inType, const CsvParser::Row& inHeaderRow = {});
	// For a mixture; each row names its class.
	static CsvDataDescriptor CreateDescriptor(const std::vector<const SerializableType*>& inTypes,
	                                          const CsvParser::Row& inHeaderRow = {});

	// Fields find their column by name; new ones follow at the end. Throws for a second class of the same name.
	void AddType(const SerializableType& inType);
	// None when no class of that name was added.
	const SerializableType* GetItemType(const std::string& inTypeValue) const;
	const CsvParser::Row& CreateCsvHeader();

	const std::vector<DataDescriptorItem>& Descriptor() const { return m_Descriptor; }
	// -1 when there is none.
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
