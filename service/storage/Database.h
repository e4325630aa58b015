#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

namespace service
{

// The disk is full, the file is damaged, or the like. What was asked has not happened.
class StorageError : public std::runtime_error
{
public:
	using std::runtime_error::runtime_error;
};

// Only a text that stands in the source: values are bound to it, never glued in.
struct Sql
{
	consteval Sql(const char* inText) : Text(inText) {}
	const char* Text;
};

// Bytes, where a text would be taken for letters.
struct Blob
{
	std::string_view Bytes;
};

// The answer to one question, row by row. Read it to its end, or let it go, before the same question is asked again.
class Rows
{
public:
	explicit Rows(sqlite3* inDatabase, sqlite3_stmt* inStatement) : m_Database(inDatabase), m_Statement(inStatement) {}
	Rows(const Rows&) = delete;
	Rows& operator=(const Rows&) = delete;
	~Rows();

	bool Next();
	std::int64_t Number(int inColumn) const;
	std::string Text(int inColumn) const;
	bool IsNull(int inColumn) const;

private:
	sqlite3* m_Database;
	sqlite3_stmt* m_Statement;
};

// One file, one thread. Each request's changes hold together; those of one turn of the loop reach the disk together,
// and nobody may be told of them before that.
class Database
{
public:
	explicit Database(const std::string& inFile);
	~Database();
	Database(const Database&) = delete;
	Database& operator=(const Database&) = delete;

	template <class... Values>
	Rows Query(Sql inSql, const Values&... inValues)
	{
		BeginTransaction();
		return Rows(m_Handle, Bound(inSql, inValues...));
	}
	// How many rows it changed. Opens what `EndRequest` closes.
	template <class... Values>
	int ExecuteUpdate(Sql inSql, const Values&... inValues)
	{
		BeginRequest();
		return Run(Bound(inSql, inValues...));
	}

	// All that was done since the last end stays, or none of it.
	void EndRequest(bool inIsKept);
	bool HasRequestWritten() const { return m_IsInRequest; }
	bool HasWritten() const { return m_HasWritten; }
	// Writes the turn to the disk. False when that failed: then nothing of it has happened.
	bool CommitTransaction();
	// Every change is written to a log first. Once it is long, its pages belong into the file itself, and it begins
	// anew in the same place, which costs the disk less than a log that grows.
	bool NeedsCheckpoint() const { return m_LogPages > 1000; }
	void Checkpoint();

	// A copy of the file as it is now, also while another process writes it.
	static void BackUp(const std::string& inFile, const std::string& inCopy);

private:
	template <class... Values>
	sqlite3_stmt* Bound(Sql inSql, const Values&... inValues)
	{
		sqlite3_stmt* statement = Prepared(inSql);
		int place = 0;
		(Bind(statement, ++place, inValues), ...);
		return statement;
	}
	static void Bind(sqlite3_stmt* inStatement, int inPlace, std::int64_t inValue);
	static void Bind(sqlite3_stmt* inStatement, int inPlace, int inValue)
	{
		Bind(inStatement, inPlace, static_cast<std::int64_t>(inValue));
	}
	static void Bind(sqlite3_stmt* inStatement, int inPlace, std::string_view inValue);
	static void Bind(sqlite3_stmt* inStatement, int inPlace, Blob inValue);
	template <class T>
	static void Bind(sqlite3_stmt* inStatement, int inPlace, const std::optional<T>& inValue)
	{
		if (inValue)
		{
			Bind(inStatement, inPlace, *inValue);
		}
	}

	sqlite3_stmt* Prepared(Sql inSql);
	int Run(sqlite3_stmt* inStatement);
	void BeginTransaction();
	void BeginRequest();
	void UpgradeSchema();
	void Execute(const char* inSql);

	sqlite3* m_Handle = nullptr;
	std::unordered_map<const char*, sqlite3_stmt*> m_Statements; // the texts' addresses serve as their names
	int m_LogPages = 0;
	bool m_IsInTransaction = false;
	bool m_IsInRequest = false; // one that writes
	bool m_HasWritten = false;
	bool m_IsTurnLost = false;
};

class FolderTaken final : public StorageError
{
public:
	using StorageError::StorageError;
};

// The folder belongs to one process at a time; throws `FolderTaken` when another one has it.
class FolderLock
{
public:
	explicit FolderLock(const std::string& inFolder);
	~FolderLock();
	FolderLock(const FolderLock&) = delete;
	FolderLock& operator=(const FolderLock&) = delete;

private:
	int m_File = -1;
};

} // namespace service
