#include "service/storage/Database.h"

#include "engine/core/Log.h"
#include "service/storage/Schema.h"

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <cstring>
#include <fcntl.h>
#include <sqlite3.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>
#include <utility>

namespace service
{

namespace
{

[[noreturn]] void ThrowStorageError(sqlite3* inDatabase)
{
	throw StorageError(inDatabase != nullptr ? sqlite3_errmsg(inDatabase) : "no memory for the database");
}

std::int64_t ReadPragma(sqlite3* inDatabase, const char* inSql)
{
	sqlite3_stmt* statement = nullptr;
	sqlite3_prepare_v2(inDatabase, inSql, -1, &statement, nullptr);
	const bool hasRow = sqlite3_step(statement) == SQLITE_ROW;
	const std::int64_t value = hasRow ? sqlite3_column_int64(statement, 0) : 0;
	sqlite3_finalize(statement);
	if (!hasRow)
	{
		ThrowStorageError(inDatabase);
	}
	return value;
}

// Runs an integrity check. Returns the first problem, or an empty string.
std::string FindCorruption(sqlite3* inDatabase)
{
	std::string found;
	char* problem = nullptr;
	const int result = sqlite3_exec(
	    inDatabase, "PRAGMA quick_check(1)",
	    [](void* outFound, int, char** inValues, char**) {
		    *static_cast<std::string*>(outFound) = inValues[0] != nullptr ? inValues[0] : "";
		    return 0;
	    },
	    &found, &problem);
	found = result == SQLITE_OK ? found : problem != nullptr ? problem : "it cannot be read";
	sqlite3_free(problem);
	return found == "ok" ? "" : "the database is damaged: " + found;
}

} // namespace

Rows::~Rows()
{
	sqlite3_reset(m_Statement);
	sqlite3_clear_bindings(m_Statement);
}

bool Rows::Next()
{
	const int result = sqlite3_step(m_Statement);
	if (result != SQLITE_ROW && result != SQLITE_DONE)
	{
		ThrowStorageError(m_Database);
	}
	return result == SQLITE_ROW;
}

std::int64_t Rows::Number(int inColumn) const
{
	return sqlite3_column_int64(m_Statement, inColumn);
}

std::string Rows::Text(int inColumn) const
{
	const void* bytes = sqlite3_column_blob(m_Statement, inColumn);
	const auto size = static_cast<std::size_t>(sqlite3_column_bytes(m_Statement, inColumn));
	return bytes != nullptr ? std::string(static_cast<const char*>(bytes), size) : std::string();
}

bool Rows::IsNull(int inColumn) const
{
	return sqlite3_column_type(m_Statement, inColumn) == SQLITE_NULL;
}

Database::Database(const std::string& inFile)
{
	const int result = sqlite3_open_v2(inFile.c_str(), &m_Handle,
	                                   SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE | SQLITE_OPEN_NOMUTEX, nullptr);
	try
	{
		if (result != SQLITE_OK)
		{
			ThrowStorageError(m_Handle);
		}
		sqlite3_busy_timeout(m_Handle, 5000);
		Execute("PRAGMA journal_mode=WAL; PRAGMA synchronous=FULL; PRAGMA wal_autocheckpoint=0;"
		        "PRAGMA cache_size=-65536; PRAGMA temp_store=MEMORY");
		UpgradeSchema();
		sqlite3_wal_hook(
		    m_Handle,
		    [](void* inPages, sqlite3*, const char*, int inCount) {
			    *static_cast<int*>(inPages) = inCount;
			    return SQLITE_OK;
		    },
		    &m_WalPages);
	}
	catch (...)
	{
		sqlite3_close(m_Handle);
		throw;
	}
}

Database::~Database()
{
	for (const auto& [text, statement] : m_Statements)
	{
		sqlite3_finalize(statement);
	}
	sqlite3_close(m_Handle);
}

void Database::UpgradeSchema()
{
	const auto upgrades = SchemaUpgrades();
	const auto version = static_cast<std::size_t>(ReadPragma(m_Handle, "PRAGMA user_version"));
	if (version > upgrades.size())
	{
		throw StorageError("the database has schema version " + std::to_string(version) + ", this program only knows " +
		                   std::to_string(upgrades.size()));
	}
	if (version == 0)
	{
		engine::Log::Information(std::string("Created an empty database: ") + sqlite3_db_filename(m_Handle, "main"));
	}
	for (std::size_t next = version; next < upgrades.size(); ++next)
	{
		const std::string number = "PRAGMA user_version=" + std::to_string(next + 1) + ";";
		Execute("BEGIN IMMEDIATE");
		try
		{
			Execute(upgrades[next]);
			Execute(number.c_str());
			Execute("COMMIT");
		}
		catch (...)
		{
			sqlite3_exec(m_Handle, "ROLLBACK", nullptr, nullptr, nullptr);
			throw;
		}
	}
}

void Database::Execute(const char* inSql)
{
	if (sqlite3_exec(m_Handle, inSql, nullptr, nullptr, nullptr) != SQLITE_OK)
	{
		ThrowStorageError(m_Handle);
	}
}

void Database::Bind(sqlite3_stmt* inStatement, int inPlace, std::int64_t inValue)
{
	sqlite3_bind_int64(inStatement, inPlace, inValue);
}

void Database::Bind(sqlite3_stmt* inStatement, int inPlace, std::string_view inValue)
{
	sqlite3_bind_text(inStatement, inPlace, inValue.data() != nullptr ? inValue.data() : "",
	                  static_cast<int>(inValue.size()), SQLITE_TRANSIENT);
}

void Database::Bind(sqlite3_stmt* inStatement, int inPlace, Blob inValue)
{
	sqlite3_bind_blob(inStatement, inPlace, inValue.Bytes.data(), static_cast<int>(inValue.Bytes.size()),
	                  SQLITE_TRANSIENT);
}

sqlite3_stmt* Database::Prepared(Sql inSql)
{
	sqlite3_stmt*& statement = m_Statements[inSql.Text];
	if (statement == nullptr &&
	    sqlite3_prepare_v3(m_Handle, inSql.Text, -1, SQLITE_PREPARE_PERSISTENT, &statement, nullptr) != SQLITE_OK)
	{
		ThrowStorageError(m_Handle);
	}
	if (sqlite3_stmt_busy(statement) != 0)
	{
		throw std::logic_error(std::string("statement reused before all of its rows were read: ") + inSql.Text);
	}
	return statement;
}

int Database::Run(sqlite3_stmt* inStatement)
{
	const int result = sqlite3_step(inStatement);
	sqlite3_reset(inStatement);
	sqlite3_clear_bindings(inStatement);
	if (result != SQLITE_DONE && result != SQLITE_ROW)
	{
		ThrowStorageError(m_Handle);
	}
	return sqlite3_changes(m_Handle);
}

// Also for reads. Otherwise each query would lock and unlock the file.
void Database::BeginTransaction()
{
	if (!m_IsInTransaction)
	{
		Run(Prepared("BEGIN"));
		m_IsInTransaction = true;
	}
}

void Database::BeginRequest()
{
	if (m_IsTransactionLost)
	{
		throw StorageError("the transaction has been rolled back, nothing more can be stored in it");
	}
	BeginTransaction();
	if (!m_IsInRequest)
	{
		Run(Prepared("SAVEPOINT request"));
		m_IsInRequest = true;
		m_HasWritten = true;
	}
}

void Database::EndRequest(bool inIsKept)
{
	if (!m_IsInRequest)
	{
		return;
	}
	m_IsInRequest = false;
	// If the disk is full, SQLite rolls back the whole transaction, including earlier requests.
	m_IsTransactionLost = m_IsTransactionLost || sqlite3_get_autocommit(m_Handle) != 0;
	if (m_IsTransactionLost)
	{
		return;
	}
	if (!inIsKept)
	{
		Run(Prepared("ROLLBACK TO request"));
	}
	Run(Prepared("RELEASE request"));
}

bool Database::CommitTransaction()
{
	if (!m_IsInTransaction)
	{
		return true;
	}
	m_IsInTransaction = false;
	m_HasWritten = false;
	try
	{
		if (std::exchange(m_IsTransactionLost, false))
		{
			throw StorageError("SQLite has rolled it back");
		}
		Run(Prepared("COMMIT"));
		return true;
	}
	catch (const StorageError& error)
	{
		engine::Log::Error(std::string("Transaction not committed: ") + error.what());
		if (sqlite3_get_autocommit(m_Handle) == 0)
		{
			sqlite3_exec(m_Handle, "ROLLBACK", nullptr, nullptr, nullptr);
		}
		return false;
	}
}

void Database::Checkpoint()
{
	// Copies as many pages as possible without waiting for readers.
	m_WalPages = 0;
	if (sqlite3_wal_checkpoint_v2(m_Handle, nullptr, SQLITE_CHECKPOINT_PASSIVE, nullptr, nullptr) != SQLITE_OK)
	{
		engine::Log::Warning(std::string("WAL checkpoint failed: ") + sqlite3_errmsg(m_Handle));
	}
}

void Database::BackUp(const std::string& inFile, const std::string& inCopy)
{
	sqlite3* source = nullptr;
	sqlite3* copy = nullptr;
	std::string problem;
	bool isMade = false;
	if (access(inCopy.c_str(), F_OK) == 0)
	{
		problem = "there is already a file " + inCopy;
	}
	else if (sqlite3_open_v2(inFile.c_str(), &source, SQLITE_OPEN_READWRITE, nullptr) != SQLITE_OK)
	{
		problem = inFile + ": " + sqlite3_errmsg(source);
	}
	else if (sqlite3_open(inCopy.c_str(), &copy) != SQLITE_OK)
	{
		problem = inCopy + ": " + sqlite3_errmsg(copy);
	}
	else
	{
		sqlite3_busy_timeout(source, 10000);
		// In one step, because writes between two steps would restart the backup.
		sqlite3_backup* backup = sqlite3_backup_init(copy, "main", source, "main");
		const int result = backup != nullptr ? sqlite3_backup_step(backup, -1) : SQLITE_ERROR;
		sqlite3_backup_finish(backup);
		problem = result == SQLITE_DONE ? FindCorruption(copy) : inCopy + ": " + sqlite3_errmsg(copy);
		isMade = true;
	}
	sqlite3_close(source);
	sqlite3_close(copy);
	if (!problem.empty())
	{
		if (isMade)
		{
			std::remove(inCopy.c_str()); // otherwise it could be taken for a good one
		}
		throw StorageError(problem);
	}
}

FolderLock::FolderLock(const std::string& inFolder)
    : m_File(open((inFolder + "/lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, S_IRUSR | S_IWUSR))
{
	if (m_File < 0)
	{
		throw StorageError("can't create a file in " + inFolder);
	}
	if (flock(m_File, LOCK_EX | LOCK_NB) != 0)
	{
		const int error = errno;
		close(m_File);
		if (error != EWOULDBLOCK) // such as a network folder without a lock service
		{
			throw StorageError("can't lock the folder " + inFolder + ": " + std::strerror(error));
		}
		throw FolderTaken("another process uses the folder " + inFolder);
	}
}

FolderLock::~FolderLock()
{
	close(m_File);
}

} // namespace service
