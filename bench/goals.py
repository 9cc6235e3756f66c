"""The speed goals, and how each is read from the output of its benchmark. Run by scripts/benchmarks."""

import json
import statistics
import subprocess
import sys

MILLISECONDS = {"ns": 1e-6, "us": 1e-3, "ms": 1, "s": 1e3}


class Results:
    """The runs of one program. A name stands for every benchmark that begins with it, and gives the worst."""

    def __init__(self, program):
        output = subprocess.run([program, "--benchmark_format=json"], check=True, stdout=subprocess.PIPE).stdout
        self.runs = [run for run in json.loads(output)["benchmarks"] if run["run_type"] == "iteration"]
        self.errors = sorted({f"{run['name']}: {run['error_message']}" for run in self.runs if run.get("error_occurred")})

    def medians(self, name, read):
        repetitions = {}
        for run in self.runs:
            if run["name"].startswith(name):
                repetitions.setdefault(run["name"], []).append(read(run))
        return [statistics.median(values) for values in repetitions.values()]

    def ms(self, name):
        return max(self.medians(name, lambda run: run["real_time"] * MILLISECONDS[run["time_unit"]]))

    def s(self, name):
        return self.ms(name) / 1000

    def counter(self, name, counter):
        return max(self.medians(name, lambda run: run[counter]))

    def thousands_a_second(self, name):
        return min(self.medians(name, lambda run: run["items_per_second"])) / 1000


# Rates, in thousands a second, are the least that is wanted; every other goal is the most.
RATE = "k/s"

# Each goal is about a third beyond what a quiet machine with 8 cores of 2.1 GHz measured, so that a loss of speed shows.
# On a busy or a slower one, compare two versions side by side instead.
#
# What writes is measured on a server as an installation has it: on disk, and flushing. "Server in RAM" marks what only
# reads, from the tests' server. No memory figure counts the private server, which holds some 160 MB more.
GOALS = {
    "platform_grade": [
        ("100,000 rows into the grid, to the bare fetch", 1.3, "x",
         lambda r: r.ms("DatasetInGrid") / r.ms("ClientLibrary")),
        ("  their memory, likewise", 0.9, "x",
         lambda r: r.counter("DatasetInGrid", "MB") / r.counter("ClientLibrary", "MB")),
    ],
    "db": [
        ("first start of the database", 3, "s", lambda r: r.s("ServerStart/First")),
        ("later starts", 0.45, "s", lambda r: r.s("ServerStart/Later")),
        ("ExecutaSql, to the bare call", 1.2, "x",
         lambda r: r.ms("StatementThroughExecutaSql") / r.ms("BareStatement")),
    ],
    "db_esquema": [
        ("structuring an empty database", 2, "s", lambda r: r.s("PassOnEmptyDatabase")),
        ("a pass with nothing to change", 0.8, "s", lambda r: r.s("PassWithNoChange")),
    ],
    "app_inicio": [
        ("very first start, to the login", 5.5, "s", lambda r: r.s("FirstStart")),
        ("later starts, to the login", 0.7, "s", lambda r: r.s("LaterStart")),
        ("login to menu (server in RAM)", 0.25, "s", lambda r: r.s("LoginToMenu")),
        ("memory at the menu, without the server", 70, "MB", lambda r: r.counter("LoginToMenu", "MB")),
    ],
    "common_f3": [("a lookup key, 100,000 rows (server in RAM)", 18, "ms", lambda r: r.ms("LookupKey"))],
    "boleto": [
        ("barcodes with their lines", 1250, RATE, lambda r: r.thousands_a_second("BarcodeAndLine")),
        ("writing 100,000 titles", 340, RATE, lambda r: r.thousands_a_second("Remittance/Bradesco400/100000")),
        ("reading 100,000 titles", 800, RATE, lambda r: r.thousands_a_second("Return/100000")),
        ("writing, slowest bank and layout", 340, RATE, lambda r: r.thousands_a_second("Remittance")),
    ],
    "boleto_print": [
        ("1,000 slips to one PDF", 1.7, "s", lambda r: r.s("ThousandSlipsToOnePdf")),
        ("  its memory", 90, "MB", lambda r: r.counter("ThousandSlipsToOnePdf", "peak_MB")),
    ],
    "reports": [
        ("preparing a listing of 100,000 rows", 0.5, "s", lambda r: r.s("PrepareHundredThousandRows")),
        ("preparing 50 pages of formatted text", 0.2, "s", lambda r: r.s("PrepareFiftyPagesOfFormattedText")),
    ],
    "config_global": [
        ("opening the settings", 22, "ms", lambda r: r.ms("OpenSettings")),
        ("  their slowest page", 25, "ms", lambda r: r.counter("EnterPages", "slowest_page_ms")),
        ("  saving them", 8, "ms", lambda r: r.ms("SaveFourTables")),
    ],
    "tables_editor": [
        ("opening a reference table (server in RAM)", 18, "ms", lambda r: r.ms("OpenEditor")),
        ("a table's listing of 10,000 rows", 42, "ms", lambda r: r.ms("PrepareListing")),
        ("adjusting 10,000 prices", 150, "ms", lambda r: r.ms("AdjustPrices")),
    ],
    "registry_horarios": [
        ("a year's time sheet (server in RAM)", 85, "ms", lambda r: r.ms("YearSheet")),
        ("a year of slots, 100 a day (server in RAM)", 550, "ms", lambda r: r.ms("YearOfSlots")),
    ],
    "registry": [
        ("opening 100,000 clients (server in RAM)", 24, "ms", lambda r: r.ms("OpenRegistry")),
        ("slowest search key (server in RAM)", 75, "ms",
         lambda r: max(r.counter(name, "slowest_key_ms") for name in ("RegistrySearch", "DeskSearch"))),
        ("opening 100,000 prospects (server in RAM)", 18, "ms", lambda r: r.ms("OpenProspects")),
        ("opening the phone book (server in RAM)", 5, "ms", lambda r: r.ms("OpenPhoneBook")),
        ("slowest key in prospects and phone book (server in RAM)", 80, "ms",
         lambda r: max(r.counter(name, "slowest_key_ms") for name in ("ProspectSearch", "PhoneBookSearch"))),
        ("labels for 10,000 clients", 0.15, "s", lambda r: r.s("MailingLabels")),
    ],
    "finance_contas": [
        ("50,000 open titles, beyond 1.3 x their SQL", 0, "ms",
         lambda r: r.ms("ListOpenTitles") - 1.3 * r.counter("ListOpenTitles", "bare_sql_ms")),
        ("saving a title", 9, "ms", lambda r: r.ms("SaveTitle")),
        ("closing the accounts form", 0.1, "s", lambda r: r.s("CloseAfterSave")),
    ],
    "finance_impressos": [
        ("a listing of 100,000 titles", 2.4, "s", lambda r: max(r.s("SyntheticListing"), r.s("Roster"))),
        ("its pages in memory", 260, "MB", lambda r: r.counter("SyntheticListing", "grown_mb")),
        ("a twelve-month income statement, beyond 1.3 x its SQL", 0, "ms",
         lambda r: r.ms("TwelveMonthStatement") - 1.3 * r.counter("TwelveMonthStatement", "bare_sql_ms")),
    ],
    "finance_baixa": [("writing off 10,000 titles", 0.5, "s", lambda r: r.s("WriteOffTenThousand"))],
    "finance_condicoes": [("posting 60 instalments", 40, "ms", lambda r: r.ms("PostSixtyInstalments"))],
    "finance_cobranca": [
        ("opening the collection desk (server in RAM)", 45, "ms", lambda r: r.counter("OpenDesk", "window_ms")),
        ("  50,000 overdue titles listed in it", 0.55, "s", lambda r: r.s("OpenDesk")),
        ("bringing 20,000 bordereau rows up to date (server in RAM)", 0.35, "s", lambda r: r.s("RefreshBordereau")),
        ("an agreement of 200 titles into 99 rows (server in RAM)", 0.06, "s", lambda r: r.s("PostAgreement")),
        ("letters for 1,000 clients", 0.05, "s", lambda r: r.s("PrepareLetters")),
    ],
    "finance_boletos": [
        ("numbering and remitting 10,000 titles", 1.7, "s", lambda r: r.s("NumberAndRemit")),
        ("a return of 10,000 payments with fees", 2.1, "s", lambda r: r.s("SettleReturn")),
    ],
    "activities_mensageiro": [
        ("a poll of the messenger's panel", 0.4, "ms", lambda r: r.ms("PollPanel")),
        ("a poll of a chat (server in RAM)", 1.6, "ms", lambda r: r.ms("PollChat")),
    ],
    "activities_organizador": [
        ("opening the organizer (server in RAM)", 60, "ms", lambda r: r.ms("OpenOrganizer")),
        ("choosing an activity (server in RAM)", 3, "ms", lambda r: r.ms("ChooseActivity")),
        ("the activity statistics of a year (server in RAM)", 650, "ms", lambda r: r.ms("StatisticsOfAYear")),
        ("a week of the visit agenda (server in RAM)", 12, "ms", lambda r: r.ms("WeekOfTheAgenda")),
    ],
    "maintenance_arquivo": [
        ("archiving 500,000 titles, to the bare SQL", 1.5, "x", lambda r: r.s("Archive") / r.counter("Archive", "bare_s")),
        ("  memory, without the server", 70, "MB", lambda r: r.counter("Archive", "peak_MB")),
        ("recounting 1,000,000 item lines", 15, "s", lambda r: r.s("Recount")),
    ],
    "maintenance_utilitarios": [
        ("memory that a transfer of 200 MB adds", 5, "MB", lambda r: r.counter("Transfer", "added_MB")),
        ("import of 100,000 clients", 4.3, "s", lambda r: r.s("Import")),
        ("log of 1,000,000 rows, beyond 1.3 x bare SQL", 0, "ms", lambda r: r.counter("Filter", "over_ms")),
    ],
    "maintenance_troca": [
        ("package of 100,000 clients and 100,000 titles", 13.5, "s", lambda r: r.s("Pack/100000/")),
        ("  merged, as new rows or over themselves", 23, "s", lambda r: r.s("Merge/100000/")),
        ("  memory, without the server", 80, "MB", lambda r: r.counter("Merge/100000/", "peak_MB")),
        ("  against a tenth of the rows", 12, "x", lambda r: r.s("Merge/100000/") / r.s("Merge/10000/")),
    ],
    "maintenance_backup": [
        ("backup of 1,000,000 titles", 22, "s", lambda r: r.s("Backup")),
        ("  others wait", 6, "s", lambda r: r.counter("Backup", "wait_s")),
        ("restore", 52, "s", lambda r: r.s("Restore")),
        ("  memory, without the server", 80, "MB", lambda r: r.counter("Restore", "peak_MB")),
    ],
}


def main(folder, only=""):
    missed = False
    print(f"{'':48}{'measured':>10}{'goal':>8}")
    for program, goals in GOALS.items():
        if only not in program:
            continue
        results = Results(f"{folder}/bench_{program}")
        if results.errors:
            missed = True
            for error in results.errors:
                print(f"{program} FAILED in {error}", flush=True)
            continue
        for label, goal, unit, read in goals:
            figure = read(results)
            met = figure >= goal if unit == RATE else figure <= goal
            missed |= not met
            print(f"{label:48}{figure:10.2f}{goal:8} {unit:4}{'' if met else 'MISSED'}", flush=True)
    return int(missed)


if __name__ == "__main__":
    sys.exit(main(*sys.argv[1:]))
