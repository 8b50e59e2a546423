// libpq's functions, under their own names. The library is loaded when the first of them is called: it brings eighteen
// others along, and few servers have a PostgreSQL. The one in every game has none.
#pragma once

#include <dlfcn.h>
#include <libpq-fe.h>

#include "Server/Storage/Database.h"

namespace quenrel::server {

inline void* FindInLibpq(const char* function) {
    static void* const library = dlopen("libpq.so.5", RTLD_NOW);
    if (!library) throw DatabaseError("PostgreSQL needs libpq.so.5: apt install libpq5");
    return dlsym(library, function);
}

#define LIBPQ(name)                                                                           \
    inline constexpr auto name = [](auto... values) {                                         \
        static const auto function = reinterpret_cast<decltype(&::name)>(FindInLibpq(#name)); \
        return function(values...);                                                           \
    }

LIBPQ(PQclear);
LIBPQ(PQcmdTuples);
LIBPQ(PQconnectPoll);
LIBPQ(PQconnectStartParams);
LIBPQ(PQconninfoFree);
LIBPQ(PQconninfoParse);
LIBPQ(PQconsumeInput);
LIBPQ(PQerrorMessage);
LIBPQ(PQfinish);
LIBPQ(PQflush);
LIBPQ(PQfreemem);
LIBPQ(PQgetResult);
LIBPQ(PQgetlength);
LIBPQ(PQgetvalue);
LIBPQ(PQisBusy);
LIBPQ(PQnotifies);
LIBPQ(PQntuples);
LIBPQ(PQresultErrorMessage);
LIBPQ(PQresultStatus);
LIBPQ(PQsendPrepare);
LIBPQ(PQsendQueryPrepared);
LIBPQ(PQsetNoticeProcessor);
LIBPQ(PQsetnonblocking);
LIBPQ(PQsocket);
LIBPQ(PQstatus);

#undef LIBPQ

}  // namespace quenrel::server
