const { DatabaseSync } = require('node:sqlite');

/** expo-sqlite with SQLCipher, as far as the app uses it: Node's own SQLite, and files that open with their key only. */
// They outlive a reload of the app's modules, as on a phone.
globalThis.sqliteFiles ??= new Map();
const files = globalThis.sqliteFiles;
/** The connections that this run of the app has open. */
const connections = new Set();

class Database {
  constructor(file) {
    this.file = file;
    this.isUnlocked = false;
    connections.add(this);
  }
  get sql() {
    if (!this.isUnlocked && this.file.key) throw new Error('file is not a database');
    return this.file.sql;
  }
  async execAsync(source) {
    const [, key] = /^PRAGMA key = "x'(\w+)'"$/.exec(source) ?? [];
    if (!key) return void this.sql.exec(source);
    this.file.key ??= key;
    this.isUnlocked = this.file.key === key;
  }
  async runAsync(source, ...values) {
    return this.sql.prepare(source).run(...values.flat());
  }
  async getAllAsync(source, ...values) {
    return this.sql
      .prepare(source)
      .all(...values.flat())
      .map((row) => ({ ...row }));
  }
  async getFirstAsync(source, ...values) {
    if (source === 'PRAGMA cipher_version') return { cipher_version: '4.17.0 community' };
    return (await this.getAllAsync(source, ...values))[0] ?? null;
  }
  async withTransactionAsync(work) {
    await this.execAsync('BEGIN');
    try {
      await work();
      await this.execAsync('COMMIT');
    } catch (failure) {
      await this.execAsync('ROLLBACK');
      throw failure;
    }
  }
  async closeAsync() {
    if (!connections.delete(this)) throw new Error('Access to closed resource');
  }
}

module.exports = {
  async openDatabaseAsync(name) {
    if (!files.has(name)) files.set(name, { sql: new DatabaseSync(':memory:') });
    return new Database(files.get(name));
  },
  async deleteDatabaseAsync(name) {
    const isOpen = [...connections].some(({ file }) => file === files.get(name));
    if (isOpen) throw new Error(`Unable to delete database '${name}' that is currently open`);
    if (!files.delete(name)) throw new Error(`Database '${name}' not found`);
  },
};
