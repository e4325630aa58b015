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

// The disk is full, the file is damaged, or the like. The statement has had no effect.
class StorageError : public std::runtime_error
{
public:
	using std::runtime_error::runtime_error;
};

// SQL that is a literal in the source, for a prepared statement. Values are always bound to it, which prevents
// SQL injection.
struct Sql
{
	consteval Sql(const char* inText) : Text(inText) {}
	const char* Text;
};

// Binds bytes as BLOB instead of TEXT.
struct Blob
{
	std::string_view Bytes;
};

// The rows of a query's result. Read them all or destroy this before the same query runs again.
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

// One SQLite file, used by one thread. Each request is a savepoint, for the rollback if it fails. All requests of one
// loop iteration are committed in one transaction, and their responses must wait for that.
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
	// Runs a statement that writes. Returns the number of changed rows. `EndRequest` must follow.
	template <class... Values>
	int ExecuteUpdate(Sql inSql, const Values&... inValues)
	{
		BeginRequest();
		return Run(Bound(inSql, inValues...));
	}

	// Keeps all changes since the last call, or rolls them back.
	void EndRequest(bool inIsKept);
	bool HasRequestWritten() const { return m_IsInRequest; }
	bool HasWritten() const { return m_HasWritten; }
	// Returns false if it failed. Then all requests since the last commit are rolled back.
	bool CommitTransaction();
	// SQLite writes to a write-ahead log (WAL) first. A checkpoint moves that into the database file, so that the log
	// is reused instead of growing, which is faster.
	bool NeedsCheckpoint() const { return m_WalPages > 1000; }
	void Checkpoint();

	// Copies the database, even while another process writes to it.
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
	std::unordered_map<const char*, sqlite3_stmt*> m_Statements; // by the address of the text
	int m_WalPages = 0;
	bool m_IsInTransaction = false;
	bool m_IsInRequest = false; // a savepoint is open
	bool m_HasWritten = false;
	bool m_IsTransactionLost = false;
};

class FolderTaken final : public StorageError
{
public:
	using StorageError::StorageError;
};

// Locks a folder for this process. Throws `FolderTaken` if another one has it.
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
