/*
 * Maps the columns of a CSV table to the fields of serialisable types. The constructor takes the
 * columns of a header row, and AddType then binds each field to the column of its name or appends
 * a new one. Fields of the same name in several types therefore share a column. CreateCsvHeader
 * turns the result back into a header row.
 */
#include "unused/core/data/CsvDataDescriptor.h"

#include "engine/core/Log.h"

#include <stdexcept>

namespace DataParsing
{

CsvDataDescriptor::CsvDataDescriptor(const CsvParser::Row& inHeaderRow)
{
	for (std::size_t i = 0; i < inHeaderRow.size(); ++i)
	{
		AddHeaderCell(inHeaderRow[i], static_cast<int>(i));
	}
}

void CsvDataDescriptor::AddHeaderCell(std::string inName, int inColumn)
{
	if (inName == ItemTypeHeaderName)
	{
		if (m_ItemTypeColumn >= 0)
		{
			engine::Log::Warning("Header contains duplicate " + inName + " second is ignored!");
			return;
		}
		m_ItemTypeColumn = inColumn;
	}
	else if (m_ColumnDictionary.contains(inName))
	{
		engine::Log::Warning("Header contains duplicate " + inName);
		int number = 0;
		// A second "Price" column becomes "Price_dup_0" and a third "Price_dup_1".
		while (m_ColumnDictionary.contains(inName + "_dup_" + std::to_string(number)))
		{
			++number;
		}
		inName += "_dup_" + std::to_string(number);
	}
	// The type column stays out of the dictionary, so no field is bound to it by name.
	if (inName != ItemTypeHeaderName)
	{
		m_ColumnDictionary[inName] = inColumn;
	}
	m_Descriptor.push_back({inColumn, std::move(inName), nullptr, nullptr});
	m_TotalColumns = inColumn + 1;
}

CsvDataDescriptor CsvDataDescriptor::CreateDescriptor(const SerializableType& inType, const CsvParser::Row& inHeaderRow)
{
	CsvDataDescriptor descriptor(inHeaderRow);
	descriptor.AddType(inType);
	return descriptor;
}

CsvDataDescriptor CsvDataDescriptor::CreateDescriptor(const std::vector<const SerializableType*>& inTypes,
                                                      const CsvParser::Row& inHeaderRow)
{
	// An existing header keeps its columns. Otherwise new fields would read the cells of old ones.
	CsvDataDescriptor descriptor(inHeaderRow.empty() ? CsvParser::Row{ItemTypeHeaderName} : inHeaderRow);
	for (const SerializableType* type : inTypes)
	{
		descriptor.AddType(*type);
	}
	return descriptor;
}

void CsvDataDescriptor::AddType(const SerializableType& inType)
{
	// Only a pointer is kept, so the type must outlive the descriptor.
	if (!m_TypeDictionary.emplace(inType.Name(), &inType).second)
	{
		throw std::invalid_argument("There is already a type " + inType.Name());
	}
	for (const SerializableField& field : inType.Fields())
	{
		// An existing name keeps its column. After a header of three columns, the first unknown
		// field gets column 3 and the total becomes 4.
		const auto [column, isNew] = m_ColumnDictionary.emplace(field.Name, m_TotalColumns);
		m_TotalColumns += isNew ? 1 : 0;
		m_Descriptor.push_back({column->second, field.Name, &inType, &field});
	}
}

const SerializableType* CsvDataDescriptor::GetItemType(const std::string& inTypeValue) const
{
	const auto found = m_TypeDictionary.find(inTypeValue);
	return found != m_TypeDictionary.end() ? found->second : nullptr;
}

const CsvParser::Row& CsvDataDescriptor::CreateCsvHeader()
{
	// Built once and then reused, so add all types before the first call.
	if (!m_CsvHeader)
	{
		m_CsvHeader.emplace(static_cast<std::size_t>(m_TotalColumns));
		for (const DataDescriptorItem& item : m_Descriptor)
		{
			(*m_CsvHeader)[static_cast<std::size_t>(item.ColumnIndex)] = item.HeaderName;
		}
	}
	return *m_CsvHeader;
}

} // namespace DataParsing
