// A type lists its fields once; whatever reads or writes them follows that list.
//
//   struct DailyDrawStreakData {
//       int dayCount = 0;
//       int64_t lastOpenDateTicks = 0;
//       FIELDS(dayCount, lastOpenDateTicks)
//   };
//
// JSON records are read and written by it, and screen templates fill components by it. A record that misses a member
// doesn't compile; one that keeps some to itself says SOME_FIELDS.
// A type that extends another one says FIELDS_OF_BASE(Base, ...): there the compiler can't count.
#pragma once

#include <type_traits>

namespace quenrel {

class Object;

// Calls visit("name", member) for every field of the record, in order.
template <class Record, class Visitor>
void ForEachField(Record& record, Visitor&& visit) {
    record.VisitFields(record, visit);
}

template <class T>
concept HasFields = requires(T& t) { t.VisitFields(t, [](const char*, auto&) {}); };

}  // namespace quenrel

#define QUENREL_PARENS ()
#define QUENREL_EXPAND(...) QUENREL_EXPAND3(QUENREL_EXPAND3(QUENREL_EXPAND3(QUENREL_EXPAND3(__VA_ARGS__))))
#define QUENREL_EXPAND3(...) QUENREL_EXPAND2(QUENREL_EXPAND2(QUENREL_EXPAND2(QUENREL_EXPAND2(__VA_ARGS__))))
#define QUENREL_EXPAND2(...) QUENREL_EXPAND1(QUENREL_EXPAND1(QUENREL_EXPAND1(QUENREL_EXPAND1(__VA_ARGS__))))
#define QUENREL_EXPAND1(...) __VA_ARGS__
#define QUENREL_EACH_FIELD(name, ...) \
    visit(#name, self.name);          \
    __VA_OPT__(QUENREL_EACH_AGAIN QUENREL_PARENS(__VA_ARGS__))
#define QUENREL_EACH_AGAIN() QUENREL_EACH_FIELD

#define FIELDS(...)                                                                                \
    template <class Self, class Visitor>                                                           \
    static void VisitFields(Self& self, Visitor&& visit) {                                         \
        __VA_OPT__(if constexpr (!std::is_base_of_v<quenrel::Object, Self>) {                      \
            [[maybe_unused]] auto& [__VA_ARGS__] = self; /* fails unless all members are listed */ \
        })                                                                                         \
        __VA_OPT__(QUENREL_EXPAND(QUENREL_EACH_FIELD(__VA_ARGS__)))                                \
    }
#define SOME_FIELDS(...)                                            \
    template <class Self, class Visitor>                            \
    static void VisitFields(Self& self, Visitor&& visit) {          \
        __VA_OPT__(QUENREL_EXPAND(QUENREL_EACH_FIELD(__VA_ARGS__))) \
    }
#define FIELDS_OF_BASE(Base, ...)                                                       \
    template <class Self, class Visitor>                                                \
    static void VisitFields(Self& self, Visitor&& visit) {                              \
        using ConstOrNot = std::conditional_t<std::is_const_v<Self>, const Base, Base>; \
        Base::VisitFields(static_cast<ConstOrNot&>(self), visit);                       \
        __VA_OPT__(QUENREL_EXPAND(QUENREL_EACH_FIELD(__VA_ARGS__)))                     \
    }
