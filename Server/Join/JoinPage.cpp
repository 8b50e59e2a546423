#include "Server/Join/JoinPage.h"

#include <fmt/format.h>

#include "Engine/Base/Text.h"
#include "Server/Input/Target.h"

namespace quenrel::server {

namespace {

// The include is the initializer, so it must bring a string literal. JoinPage looks for an empty
// main element in it, written without attributes.
constexpr std::string_view kPage =
#include <JoinPage.html.inc>
    ;

struct Words {
    std::string_view language, open, orType, password;
};

// English must stay first, as WordsFor falls back to it. The labels go into the page unescaped.
constexpr Words kWords[] = {
    {"en", "Open Quenrel", "Or type this code in the game:", "Password"},
    {"ar", "افتح Quenrel", "أو اكتب هذا الرمز في اللعبة:", "كلمة المرور"},
    {"cs", "Otevřít Quenrel", "Nebo zadej ve hře tento kód:", "Heslo"},
    {"de", "Quenrel öffnen", "Oder gib im Spiel diesen Code ein:", "Passwort"},
    {"es", "Abrir Quenrel", "O escribe este código en el juego:", "Contraseña"},
    {"fr", "Ouvrir Quenrel", "Ou saisis ce code dans le jeu\u00A0:", "Mot de passe"},
    {"id", "Buka Quenrel", "Atau ketik kode ini di dalam game:", "Kata sandi"},
    {"it", "Apri Quenrel", "Oppure scrivi questo codice nel gioco:", "Password"},
    {"nl", "Quenrel openen", "Of typ deze code in het spel:", "Wachtwoord"},
    {"pl", "Otwórz Quenrel", "Albo wpisz ten kod w grze:", "Hasło"},
    {"pt", "Abrir Quenrel", "Ou digite este código no jogo:", "Senha"},
    {"ro", "Deschide Quenrel", "Sau scrie acest cod în joc:", "Parolă"},
    {"ru", "Открыть Quenrel", "Или введи этот код в игре:", "Пароль"},
    {"tr", "Quenrel’i aç", "Ya da bu kodu oyuna yaz:", "Şifre"},
    {"uk", "Відкрити Quenrel", "Або введи цей код у грі:", "Пароль"},
    {"vi", "Mở Quenrel", "Hoặc nhập mã này trong trò chơi:", "Mật khẩu"},
};

// Browsers name the best first: "de-AT, de;q=0.9, en;q=0.5".
const Words& WordsFor(std::string_view languages) {
    // For "sv, de-AT;q=0.9" the first round finds no words for sv, and the second cuts out " de"
    // and trims it. Weights aren't read; only the order counts. An empty text ends at the
    // fallback.
    for (;;) {
        const std::string_view language = Trim(languages.substr(0, languages.find_first_of("-;,")));
        const auto found = std::ranges::find(kWords, language, &Words::language);
        if (found != std::end(kWords)) return *found;
        const size_t comma = languages.find(',');
        if (comma == languages.npos) return kWords[0];
        languages.remove_prefix(comma + 1);
    }
}

std::string AsText(std::string_view text) {
    std::string html;
    for (const char32_t c : ToCodePoints(text)) {
        // Control characters and those with a meaning in HTML are written as their numbers, so a
        // value can't open a tag.
        if (c < ' ' || std::u32string_view(U"<>&\"'").find(c) != std::u32string_view::npos) {
            html += fmt::format("&#{};", static_cast<int>(c));
        } else {
            AppendUtf8(html, c);
        }
    }
    return html;
}

std::string AsAddress(std::string_view query) {
    std::string escaped;
    for (const char& c : query) {
        // The percent sign passes, so that what came escaped isn't escaped twice. A quote becomes
        // %22 and can't end the attribute.
        escaped += IsMadeOf({&c, 1}, "-._~%&=+") ? std::string(1, c) : fmt::format("%{:02X}", static_cast<uint8_t>(c));
    }
    // Done last, or the semicolon of the entity would be escaped as well.
    return ReplaceAll(escaped, "&", "&amp;");
}

std::string Box(std::string_view label, std::string_view value) {
    // Without a value the label is left out too. The code reads from left to right even on the
    // Arabic page.
    return value.empty() ? "" : fmt::format(R"(<p>{}</p><code dir="ltr">{}</code>)", label, AsText(value));
}

}  // namespace

Response JoinPage(const Request& request) {
    const Target target(request.target);
    const Words& words = WordsFor(request.languages);
    // Is shown instead of `invite` when the address has both.
    const std::string friendCode = target.Parameter("friendCode");
    const std::string card =
        fmt::format(R"(<main lang="{}" dir="{}"><a href="quenrel://join?{}">{}</a>{}{}</main>)", words.language,
                    words.language == "ar" ? "rtl" : "ltr", AsAddress(target.query), words.open,
                    Box(words.orType, friendCode.empty() ? target.Parameter("invite") : friendCode),
                    Box(words.password, target.Parameter("pwd")));
    // The address may hold a password.
    return {.contentType = "text/html; charset=utf-8",
            .body = ReplaceAll(std::string(kPage), "<main></main>", card),
            .headers = {{"Content-Security-Policy", "default-src 'none'; style-src 'unsafe-inline'"},
                        {"Referrer-Policy", "no-referrer"},
                        {"Cache-Control", "no-store"}}};
}

}  // namespace quenrel::server
